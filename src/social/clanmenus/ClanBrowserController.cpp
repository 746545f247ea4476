/*
 * Lets a player search for clans and fetches the answer page by page. The filter callbacks write
 * into searchRequest; a search copies it into activeSearchRequest, so later changes of the filters
 * do not reach the pages still to come. RequestTeams asks for the page at searchStartIndex, and
 * OnPage adds what is new, moves the index on and decides whether the end is reached. The counter
 * named search ties a reply to its search. A failed page is asked for again at the next login,
 * unless a new search comes first.
 */
#include "social/clanmenus/ClanBrowserController.h"

#include "backend/client/Backend.h"
#include "backend/config/FeatureToggleHelper.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "engine/base/Strings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/controls/Toggle.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "social/clanmenus/ClanProfileMenuController.h"
#include "social/clanmenus/TrophySteps.h"
#include "social/clans/ClanEmblem.h"
#include "social/clans/ClanManager.h"
#include "ui/menu/FeatureLinks.h"
#include "ui/popups/PopupManager.h"
#include "ui/settings/SettingRows.h"
#include "ui/tutorial/MenuTutorialController.h"

namespace {

const SharedClans& Rules() {
    return Shared::sharedData().Clans;
}

// Index 0 becomes the choice that restricts nothing, which moves the rest up by one. The location
// and type callbacks subtract 1 again, so entry 3 is element 2 of the source list.
std::vector<std::string> WithAnyFirst(std::vector<std::string> names) {
    names.insert(names.begin(), Texts::Of("TEAM_SELECTION_ANY"));
    return names;
}

/// It leaves out teams that are there.
bool IsNarrow(const ClanSearchRequest& filter) {
    // A minimum of 0 or 1 member does not count as narrowing, nor does a maximum at the game's
    // limit: if that is 50, then 49 narrows and 50 does not.
    return filter.Id != -1 || !filter.Name.value_or("").empty() || filter.Locations || filter.ClanTypes ||
           filter.HideUnavailable || filter.MinMembers > 1 || filter.MaxMembers < Rules().MaxMembers ||
           filter.MinScore > 0 || filter.MaxScore != ClanSearchRequest::noLimit;
}

} // namespace

void ClanBrowserItemHelper::Describe(Description<ClanBrowserItemHelper>& d) {
    using Self = ClanBrowserItemHelper;
    d.Field("clanEmblem", &Self::clanEmblem, Mark::Required);
    d.Field("clanTypeIcon", &Self::clanTypeIcon, Mark::Required);
    d.Field("backgroundImage", &Self::backgroundImage, Mark::Required);
    d.Field("clanName", &Self::clanName, Mark::Required);
    d.Field("clanScore", &Self::clanScore, Mark::Required);
    d.Field("clanMembers", &Self::clanMembers, Mark::Required);
    d.Field("clanCountry", &Self::clanCountry, Mark::Required);
    d.Field("openSprite", &Self::openSprite, Mark::Required);
    d.Field("closedSprite", &Self::closedSprite, Mark::Required);
    d.Field("inviteSprite", &Self::inviteSprite, Mark::Required);
    d.Field("ownTint", &Self::ownTint);
    d.Field("otherTint", &Self::otherTint);
    d.Method("OnClick", &Self::OnClick);
}

void ClanBrowserItemHelper::SetData(const Clan& clan) {
    clanId = clan.Id;
    clanEmblem->SetEmblem(clan.Emblem);
    clanName->SetText(clan.Name);
    clanScore->SetText(std::to_string(clan.Score));
    clanMembers->SetText(fmt::format("{}/{}", clan.Members.size(), Rules().MaxMembers));
    clanCountry->SetText(ClanManager::NameOfLocation(clan.Location));
    clanTypeIcon->SetSprite(clan.ClanType == ClanType::OPEN     ? openSprite
                            : clan.ClanType == ClanType::CLOSED ? closedSprite
                                                                : inviteSprite);
    const std::optional<Clan>& own = User::Me()->Clan;
    backgroundImage->SetColor(own && own->Id == clan.Id ? ownTint : otherTint);
}

void ClanBrowserItemHelper::OnClick() {
    ClanProfileMenuController::ShowClan(clanId);
}

void ClanBrowserController::Describe(Description<ClanBrowserController>& d) {
    using Self = ClanBrowserController;
    d.Field("locationSelection", &Self::locationSelection, Mark::Required);
    d.Field("minMemberSelection", &Self::minMemberSelection, Mark::Required);
    d.Field("maxMemberSelection", &Self::maxMemberSelection, Mark::Required);
    d.Field("minScoreSelection", &Self::minScoreSelection, Mark::Required);
    d.Field("maxScoreSelection", &Self::maxScoreSelection, Mark::Required);
    d.Field("clanTypeSelection", &Self::clanTypeSelection, Mark::Required);
    d.Field("nameSearchInputText", &Self::nameSearchInputText, Mark::Required);
    d.Field("teamIDSearchInputText", &Self::teamIDSearchInputText, Mark::Required);
    d.Field("hideUnavailableToggle", &Self::hideUnavailableToggle, Mark::Required);
    d.Field("searchResultsHeader", &Self::searchResultsHeader, Mark::Required);
    d.Field("teamSearchContent", &Self::teamSearchContent, Mark::Required);
    d.Field("notice", &Self::notice, Mark::Required);
    d.Method("OnSearchButton", &Self::OnSearchButton);
    d.Method("OnCreateButton", &Self::OnCreateButton);
    d.Method("OnNameChanged", &Self::OnNameChanged);
    d.Method("OnSearchTeamIDChanged", &Self::OnSearchTeamIDChanged);
    d.Method("OnLocationSelectionChanged", &Self::OnLocationSelectionChanged);
    d.Method("OnMinMembersChanged", &Self::OnMinMembersChanged);
    d.Method("OnMaxMembersChanged", &Self::OnMaxMembersChanged);
    d.Method("OnMinScoreChanged", &Self::OnMinScoreChanged);
    d.Method("OnMaxScoreChanged", &Self::OnMaxScoreChanged);
    d.Method("OnClanTypeChanged", &Self::OnClanTypeChanged);
    d.Method("OnHideUnavailableSelectChanged", &Self::OnHideUnavailableSelectChanged);
}

void ClanBrowserController::OnCreate() {
    teamSearchContent->LastItemReached.Add(this, &ClanBrowserController::SearchResultEndReached);
    Backend::OnLogin.Add(this, [this](bool) {
        // A failed page left searchStartIndex where it was, so this asks for the same one. The
        // containers are reset if nothing has been found yet; otherwise the page joins those on
        // show.
        if (isPageMissing)
            RequestTeams(leaderboardData.empty());
    });
}

/// A clan may have been founded since the last visit, so the same question may be asked again. What was found stays,
/// for a player who comes back from one of the clans.
void ClanBrowserController::OnEnable() {
    MenuTutorialController::Instance()->CheckMenuLockedTutorial();
    // Fills the timer so that the first search does not have to wait for the cooldown.
    if (!initialSearchDone)
        searchTimer = Rules().SearchCooldown;
    searchRequest.Count = Rules().SearchResultCount;
    ShowFilters();
    // Read before OnSearchButton sets initialSearchDone. That method leaves the title alone on the
    // first search, so the suggestions keep theirs.
    const bool isSuggestion = !initialSearchDone && !User::Me()->HasClan();
    searchResultsHeader->SetText(Texts::Of(isSuggestion ? "TEAM_SUGGESTED_TEAMS_TITLE" : "TEAM_SEARCH_RESULTS_TITLE"));
    teamSearchContent->UpdateData(leaderboardData, false);
    // Waives the age limit of MaySearch for this visit, though not the cooldown or the number of
    // searches.
    searchChanged = true;
    if (leaderboardData.empty())
        OnSearchButton();
}

void ClanBrowserController::OnFrame() {
    searchTimer += Time::Delta();
}

/// Keeps what was chosen, in the language that the player has chosen since.
void ClanBrowserController::ShowFilters() {
    std::vector<std::string> members, trophies = TrophyTexts();
    // Runs from 0 to the limit inclusive, so an entry's index is its number of members and the
    // callbacks can store it as it is.
    for (int count = 0; count <= Rules().MaxMembers; ++count)
        members.push_back(std::to_string(count));
    trophySteps = TrophySteps();
    // Steps and texts must stay in the same order. If the steps are 0, 500 and 1000, noLimit gets
    // index 3, and so does its text.
    trophySteps.push_back(ClanSearchRequest::noLimit);
    trophies.push_back(Texts::Of("TEAM_SELECTION_ANY"));

    searchRequest.HideUnavailable = hideUnavailableToggle->IsOn();
    locationSelection->Init(Texts::Of("TEAM_LOCATION_TITLE"), WithAnyFirst(ClanManager::Instance()->LocationNames()),
                            locationSelection->CurrentSelection());
    clanTypeSelection->Init(Texts::Of("TEAM_TYPE_TITLE"), WithAnyFirst(ClanManager::TypeNames()),
                            clanTypeSelection->CurrentSelection());
    minMemberSelection->Init(Texts::Of("TEAM_MIN_MEMBERS_TITLE"), members, searchRequest.MinMembers);
    // The stored maximum may lie above the game's limit, where the list has no entry: 100 with a
    // limit of 50 selects entry 50. The request itself keeps its value.
    maxMemberSelection->Init(Texts::Of("TEAM_MAX_MEMBERS_TITLE"), members,
                             std::min(searchRequest.MaxMembers, Rules().MaxMembers));
    const auto stepOf = [this](int score) { return int(std::ranges::find(trophySteps, score) - trophySteps.begin()); };
    minScoreSelection->Init(Texts::Of("TEAM_MIN_SCORE_TITLE"), trophies, stepOf(searchRequest.MinScore));
    maxScoreSelection->Init(Texts::Of("TEAM_MAX_SCORE_TITLE"), trophies, stepOf(searchRequest.MaxScore));
}

// The filters

void ClanBrowserController::OnNameChanged(std::string searchTerm) {
    // The percent signs have the form of wildcards in an SQL LIKE pattern, so fox becomes %fox%.
    // An empty term stays empty, or IsNarrow would take %% for a filter.
    searchRequest.Name = searchTerm.empty() ? "" : "%" + searchTerm + "%";
    searchChanged = true;
}

void ClanBrowserController::OnSearchTeamIDChanged(std::string searchTerm) {
    // Text that gives no number becomes -1, which IsNarrow reads as a search without an id.
    searchRequest.Id = ParseNumber<int>(searchTerm).value_or(-1);
    searchChanged = true;
}

void ClanBrowserController::OnLocationSelectionChanged(int selection) {
    searchRequest.Locations.reset();
    if (selection > 0)
        searchRequest.Locations = {ClanManager::Instance()->Locations().at(selection - 1)};
    searchChanged = true;
}

void ClanBrowserController::OnClanTypeChanged(int selection) {
    searchRequest.ClanTypes.reset();
    if (selection > 0)
        searchRequest.ClanTypes = {ClanType(selection - 1)};
    searchChanged = true;
}

void ClanBrowserController::OnMinMembersChanged(int selection) {
    searchRequest.MinMembers = selection;
    searchChanged = true;
}

void ClanBrowserController::OnMaxMembersChanged(int selection) {
    searchRequest.MaxMembers = selection;
    searchChanged = true;
}

void ClanBrowserController::OnMinScoreChanged(int selection) {
    searchRequest.MinScore = trophySteps.at(selection);
    searchChanged = true;
}

void ClanBrowserController::OnMaxScoreChanged(int selection) {
    searchRequest.MaxScore = trophySteps.at(selection);
    searchChanged = true;
}

void ClanBrowserController::OnHideUnavailableSelectChanged(bool selection) {
    searchRequest.HideUnavailable = selection;
    searchChanged = true;
}

// The search

/// An answer grows old, so that the same question may be asked again.
bool ClanBrowserController::MaySearch() const {
    constexpr float secondsOfUse = 10;
    // With a cooldown of 3 seconds, say, nothing is sent at 2, changed filters are at 5, and
    // unchanged ones from 10 on. The limit per session holds in each case.
    return (searchChanged || searchTimer >= secondsOfUse) && searchTimer >= Rules().SearchCooldown &&
           currentSearchCount < Rules().SearchesPerSession;
}

void ClanBrowserController::OnSearchButton() {
    if (!MaySearch())
        return;
    if (initialSearchDone)
        searchResultsHeader->SetText(Texts::Of("TEAM_SEARCH_RESULTS_TITLE"));
    initialSearchDone = true;
    leaderboardData.clear();
    teamSearchContent->UpdateData({}, true);
    ++currentSearchCount;
    // Replies to the search before carry the old number and are dropped when they come, so they
    // cannot fill the list just emptied.
    ++search;
    searchChanged = false;
    searchTimer = 0;
    searchStartIndex = 0;
    reachedEnd = false;
    activeSearchRequest = searchRequest;
    RequestTeams(true);
}

void ClanBrowserController::SearchResultEndReached() {
    if (!requesting && !reachedEnd && FeatureToggleHelper::GetToggle(FeatureToggleType::ClanScrollSearch))
        RequestTeams(false);
}

void ClanBrowserController::RequestTeams(bool resetContainers) {
    requesting = true;
    isPageMissing = false;
    ShowNotice("LOADINGSCREEN_INDICATOR_LOADING");
    activeSearchRequest.Start = searchStartIndex;
    // With a resend pending the request is not settled yet, so requesting stays set and no failure
    // is shown.
    const auto complete = [self = Ref(this), askedIn = search, resetContainers](const HttpRequest& reply) {
        if (self && self->search == askedIn && !reply.IsResendPending)
            self->OnPage(reply, resetContainers);
    };
    Backend::Instance()->SearchClan(activeSearchRequest, complete);
}

/// After a failure `requesting` stays set, or the list's end would ask again in every frame.
void ClanBrowserController::OnPage(const HttpRequest& reply, bool resetContainers) {
    const std::optional<std::vector<Clan>> page =
        reply.IsSuccess() ? JsonExtensions::ParseJson<std::vector<Clan>>(reply.Response()) : std::nullopt;
    if (!page) {
        isPageMissing = true;
        // So that the next press asks again.
        searchChanged = true;
        return ShowNotice("ERRORPOPUP_CONNECTION_FAILED");
    }
    // Clans may move between pages while the player scrolls, so one can arrive twice; the copy
    // that came first stays.
    for (const Clan& clan : *page)
        if (std::ranges::count(leaderboardData, clan.Id, &Clan::Id) == 0)
            leaderboardData.push_back(clan);
    teamSearchContent->UpdateData(leaderboardData, resetContainers);
    // Counts what the server sent, not what was new: 20 clans with 2 known ones add 18 entries but
    // move the start by 20.
    searchStartIndex += int(page->size());
    // Cleared after the list and the start are up to date, so that an end reported during
    // UpdateData cannot ask for the same page.
    requesting = false;
    // With a Count of 20, a page of 15 is the last. If the last page is full, one more request
    // brings an empty page and ends it.
    reachedEnd = std::ssize(*page) < activeSearchRequest.Count;
    // After a narrow search the clans may merely be filtered out, so founding one is suggested
    // only when the filters left nothing out.
    const bool isAdvisedToFound = !User::Me()->HasClan() && !IsNarrow(activeSearchRequest);
    ShowNotice(isAdvisedToFound ? "TEAM_SEARCH_EMPTY_FOUND_ONE" : "TEAM_SEARCH_EMPTY");
}

void ClanBrowserController::ShowNotice(std::string_view key) {
    notice->SetKey(std::string(key));
    notice->object->SetActive(leaderboardData.empty());
}

void ClanBrowserController::OnCreateButton() {
    // Tested before RequireFeature, so a player with a clan gets this error whether or not
    // founding is switched on.
    if (User::Me()->HasClan())
        PopupManager::Instance()->ErrorPopup(Texts::Of("TEAM_CREATE_FAILED_ALREADY_IN_TEAM"));
    else if (RequireFeature(FeatureToggleType::CreatingClan))
        PopupManager::Instance()->OpenPopup("CreateClanPopup");
}
