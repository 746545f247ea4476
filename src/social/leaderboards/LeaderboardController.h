#pragma once

#include "engine/scene/Component.h"
#include "social/leaderboards/HighscoreItem.h"

class HttpRequest;
class LeaderboardContent;
class LeaderboardItemContainer;
class LocalizedText;
class Toggle;

/// The best times on the selected track, or the players with the most trophies. It fetches page after page as the
/// player scrolls.
class LeaderboardController : public Component {
public:
    static constexpr int pageSize = 100;
    /// In place of a country.
    static constexpr const char* friends = "friends";
    /// Empty for the whole world. All leaderboards share it.
    static inline std::string country;

    static void Describe(Description<LeaderboardController>& d);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    /// Begins again at the first page.
    void UpdateScores();
    void OnGlobal(bool isChosen);
    void OnLocal(bool isChosen);
    void OnFriends(bool isChosen);
    void RefreshPersonalBest();

    const std::vector<std::shared_ptr<HighscoreItem>>& Entries() const { return leaderboardData; }

private:
    void ChooseCountry(std::string chosen);
    void LeaderboardEndReached();
    void RequestPage();
    void OnPage(const HttpRequest& request);
    void AddEntries(const Json& page);
    void ShowNotice(std::string_view key);
    void ParsePersonalBest();

    LeaderboardType type = LeaderboardType::TIME_TRIAL;
    Ref<LeaderboardContent> leaderboardList;
    /// Stands in the list's place while that is empty.
    Ref<LocalizedText> notice;
    Ref<Toggle> globalTab, localTab, friendsTab;
    /// Only a list of times has these.
    Ref<LeaderboardItemContainer> personalBestItem;
    Ref<SceneObject> loginSuggestion;

    /// One for each player.
    std::vector<std::shared_ptr<HighscoreItem>> leaderboardData;
    std::string currentLeaderboardID;
    /// Counts the fresh beginnings, so that a late page of an earlier list is known for one.
    int load = 0;
    int start = 0;
    bool requesting = false;
    /// It is asked for again once the server is back.
    bool isPageMissing = false;
    bool reachedEnd = false;
};
