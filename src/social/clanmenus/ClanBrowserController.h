#pragma once

#include "core/widgets/InfiniteScrollContent.h"
#include "engine/math/Color.h"
#include "social/clans/ClanRequests.h"

class ClanEmblem;
class HttpRequest;
class Image;
class LocalizedText;
class SelectionSettingController;
class Sprite;
class Text;
class TextInput;
class Toggle;

/// One clan that a search has found. A press shows its profile.
class ClanBrowserItemHelper : public InfiniteScrollContainer<Clan> {
public:
    static void Describe(Description<ClanBrowserItemHelper>& d);

    void SetData(const Clan& clan) override;
    void OnClick();

private:
    Ref<ClanEmblem> clanEmblem;
    Ref<Image> clanTypeIcon, backgroundImage;
    Ref<Text> clanName, clanScore, clanMembers, clanCountry;
    Ref<Sprite> openSprite, closedSprite, inviteSprite;
    Color ownTint, otherTint;
    int clanId = 0;
};

class TeamSearchContent : public InfiniteScrollContent<Clan> {};

/// The screen on which a player looks for a clan. While it has none to show it searches by itself at each visit, and it
/// fetches page after page as the player scrolls.
class ClanBrowserController : public Component {
public:
    static void Describe(Description<ClanBrowserController>& d);

    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;

    void OnSearchButton();
    void OnCreateButton();
    void OnNameChanged(std::string searchTerm);
    void OnSearchTeamIDChanged(std::string searchTerm);
    void OnLocationSelectionChanged(int selection);
    void OnMinMembersChanged(int selection);
    void OnMaxMembersChanged(int selection);
    void OnMinScoreChanged(int selection);
    void OnMaxScoreChanged(int selection);
    void OnClanTypeChanged(int selection);
    void OnHideUnavailableSelectChanged(bool selection);

private:
    void ShowFilters();
    bool MaySearch() const;
    void SearchResultEndReached();
    void RequestTeams(bool resetContainers);
    void OnPage(const HttpRequest& reply, bool resetContainers);
    void ShowNotice(std::string_view key);

    Ref<SelectionSettingController> locationSelection, minMemberSelection, maxMemberSelection, minScoreSelection,
        maxScoreSelection, clanTypeSelection;
    Ref<TextInput> nameSearchInputText, teamIDSearchInputText;
    Ref<Toggle> hideUnavailableToggle;
    Ref<Text> searchResultsHeader;
    Ref<TeamSearchContent> teamSearchContent;
    /// Stands in the list's place while that is empty, and says what to do.
    Ref<LocalizedText> notice;

    /// Shared by all visits, as the game data limits them.
    static inline int currentSearchCount = 0;

    /// What the trophy filters step through; the last stands for no limit.
    std::vector<int> trophySteps;
    /// Each clan once, in the order in which they came.
    std::vector<Clan> leaderboardData;
    ClanSearchRequest searchRequest;
    /// As it was when the search began, for the further pages.
    ClanSearchRequest activeSearchRequest;
    bool initialSearchDone = false;
    bool searchChanged = true;
    float searchTimer = 0;
    int searchStartIndex = 0;
    /// Counts the searches, so that a late page of an earlier one is known for it.
    int search = 0;
    bool requesting = false;
    /// It is asked for again once the server is back.
    bool isPageMissing = false;
    bool reachedEnd = true;
};
