/*
 * Fills a leaderboard page by page and keeps the row with the player's own best up to date.
 * Enabling the component or choosing a tab leads to UpdateScores, which empties the list and asks
 * for the first page; reaching the list's end asks for the next. Answers come back through OnPage,
 * which appends the entries and hands the whole vector to the list. The counters load and start
 * and the flags requesting and reachedEnd decide between them which answer counts and whether
 * another page may be asked for.
 */
#include "social/leaderboards/LeaderboardController.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/interface/controls/Toggle.h"
#include "engine/interface/text/LocalizedText.h"
#include "race/core/LevelManager.h"
#include "services/platform/Services.h"
#include "services/platform/SignInService.h"
#include "social/leaderboards/LeaderboardItemContainer.h"
#include "startup/Startup.h"

namespace {

std::shared_ptr<HighscoreItem> RankEntry(const Json& user) {
    const auto entry = std::make_shared<HighscoreItem>();
    // With -1 as its score the entry has no time, so a row shows the user's trophies and a tap on
    // it offers no ghost.
    entry->Score = HighscoreItem::none;
    entry->HighscoreType = LeaderboardType::SKILL_RATING;
    // Anything but an object leaves User null, and AddEntries drops such an entry.
    if (user.IsObject())
        entry->User = std::make_shared<User>(Read<User>(user));
    return entry;
}

int UserIdOf(const std::shared_ptr<HighscoreItem>& entry) {
    // Needs a User. AddEntries tests for one before it appends, so the entries of leaderboardData
    // can go through here unchecked.
    return entry->User->Id;
}

/// Nobody is asked to sign in where that can't be done.
bool ShouldSuggestSignIn() {
    const SignInService& signIn = *Services::signIn;
    // Both halves must hold to silence the suggestion: a player who is authenticated but never
    // used the social login still gets it.
    return signIn.IsAvailable() && !(Startup::HasUsedSocialLogin() && signIn.IsAuthenticated());
}

} // namespace

void LeaderboardController::Describe(Description<LeaderboardController>& d) {
    using Self = LeaderboardController;
    d.Field("leaderboardType", &Self::type);
    d.Field("leaderboardList", &Self::leaderboardList, Mark::Required);
    d.Field("notice", &Self::notice, Mark::Required);
    d.Field("globalTab", &Self::globalTab, Mark::Required);
    d.Field("localTab", &Self::localTab, Mark::Required);
    d.Field("friendsTab", &Self::friendsTab, Mark::Required);
    // RefreshPersonalBest tests only personalBestItem for null, so whoever sets that field must
    // set loginSuggestion as well.
    d.Field("personalBestItem", &Self::personalBestItem);
    d.Field("loginSuggestion", &Self::loginSuggestion);
    d.Method("OnGlobal", &Self::OnGlobal);
    d.Method("OnLocal", &Self::OnLocal);
    d.Method("OnFriends", &Self::OnFriends);
}

void LeaderboardController::OnCreate() {
    leaderboardList->LastItemReached.Add(this, &LeaderboardController::LeaderboardEndReached);
    Backend::OnLogin.Add(this, [this](bool) {
        // A failed page has not moved start, so this asks for the very page that is missing and
        // keeps the entries already shown.
        if (isPageMissing)
            RequestPage();
    });
}

/// Times and trophies change between two looks at a list, and the backend's cache spares the server.
void LeaderboardController::OnEnable() {
    if (type == LeaderboardType::TIME_TRIAL)
        currentLeaderboardID = LevelManager::Instance()->SelectedLevelId();
    // An empty country means the global tab and "friends" the friends' tab; any other value is a
    // country and belongs to the local tab.
    const Ref<Toggle>& chosen = country.empty() ? globalTab : country == friends ? friendsTab : localTab;
    for (const Ref<Toggle>& tab : {globalTab, localTab, friendsTab})
        tab->SetQuietly(tab == chosen);
    Backend::OnBackendUpdate.Add(this, &LeaderboardController::RefreshPersonalBest);
    UpdateScores();
}

void LeaderboardController::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &LeaderboardController::RefreshPersonalBest);
}

void LeaderboardController::OnGlobal(bool isChosen) {
    // Being switched off does nothing here, so only the newly chosen tab loads a list.
    if (isChosen)
        ChooseCountry("");
}

void LeaderboardController::OnLocal(bool isChosen) {
    if (isChosen)
        ChooseCountry(User::Me()->Country);
}

void LeaderboardController::OnFriends(bool isChosen) {
    if (isChosen)
        ChooseCountry(friends);
}

void LeaderboardController::ChooseCountry(std::string chosen) {
    country = std::move(chosen);
    UpdateScores();
}

void LeaderboardController::UpdateScores() {
    if (type == LeaderboardType::UNKNOWN)
        return Log::Error("Unknown leaderboard type! Maybe select one?");
    // Makes answers still under way worthless: a page asked for under load 3 is dropped once load
    // is 4. It has to come before RequestPage, which remembers the new number.
    ++load;
    start = 0;
    reachedEnd = false;
    leaderboardData.clear();
    leaderboardList->UpdateData({}, true);
    RefreshPersonalBest();
    RequestPage();
}

void LeaderboardController::LeaderboardEndReached() {
    if (!requesting && !reachedEnd)
        RequestPage();
}

void LeaderboardController::RequestPage() {
    // The answer may outlive the component or the list it was meant for, hence the two checks. One
    // that is about to be resent isn't final, so requesting stays set until the real answer comes.
    const auto complete = [self = Ref(this), askedIn = load](const HttpRequest& request) {
        if (self && self->load == askedIn && !request.IsResendPending)
            self->OnPage(request);
    };
    requesting = true;
    isPageMissing = false;
    ShowNotice("LOADINGSCREEN_INDICATOR_LOADING");
    if (type == LeaderboardType::SKILL_RATING)
        Backend::Instance()->ListRanks(country, start, pageSize, complete);
    else
        Backend::Instance()->ListHighscores(currentLeaderboardID, "", country, start, pageSize, complete);
}

/// After a failure `requesting` stays set, or the list's end would ask again in every frame.
void LeaderboardController::OnPage(const HttpRequest& request) {
    const Json* page = request.IsSuccess() ? request.ResponseJsonObject() : nullptr;
    isPageMissing = request.IsError();
    // Set in advance for both ways out below, a missing page and a broken one. A good page
    // replaces it with the notice for an empty list.
    ShowNotice("ERRORPOPUP_CONNECTION_FAILED");
    if (!page)
        return;
    try {
        AddEntries(*page);
    } catch (const JsonError& error) {
        return Log::Error(fmt::format("A leaderboard's page is broken: {}", error.what()));
    }
    requesting = false;
    leaderboardList->UpdateData(leaderboardData, false);
    ShowNotice("LEADERBOARD_EMPTY");
    RefreshPersonalBest();
}

void LeaderboardController::AddEntries(const Json& page) {
    const std::vector<Json>& scores = page["scores"].Items();
    int place = page.Get<int>("start");
    for (const Json& score : scores) {
        const auto entry = type == LeaderboardType::SKILL_RATING ? RankEntry(score) : HighscoreItem::FromJson(score);
        // A player can move down between two requests and turn up again on the next page; the
        // first entry is kept.
        if (!entry->User || std::ranges::count(leaderboardData, entry->User->Id, UserIdOf) > 0)
            continue;
        entry->Position = ++place;
        leaderboardData.push_back(entry);
    }
    // Counts skipped entries too, because start is an offset into the server's list and not into
    // leaderboardData.
    start += int(scores.size());
    // With 100 to a page, 40 entries end the list. Exactly 100 don't, and the empty page that
    // follows does.
    reachedEnd = scores.size() < pageSize;
}

void LeaderboardController::ShowNotice(std::string_view key) {
    notice->SetKey(std::string(key));
    notice->object->SetActive(leaderboardData.empty());
}

void LeaderboardController::RefreshPersonalBest() {
    if (!personalBestItem)
        return;
    const bool isShown = Shared::sharedData().Settings.HighscoresIncludePositions;
    loginSuggestion->SetActive(isShown && ShouldSuggestSignIn());
    personalBestItem->object->SetActive(isShown && !ShouldSuggestSignIn());
    ParsePersonalBest();
}

void LeaderboardController::ParsePersonalBest() {
    const std::shared_ptr<HighscoreItem> best = HighscoreItem::OwnBest(currentLeaderboardID, country == friends);
    // The record's place dates from the last login or post; the list beside it may know better.
    const auto listed = std::ranges::find(leaderboardData, User::Me()->Id, UserIdOf);
    // In a country's list the place counts only that country's players, so it must not replace the
    // place in the record.
    if ((country.empty() || country == friends) && listed != leaderboardData.end())
        best->Position = (*listed)->Position;
    personalBestItem->SetData(best);
}
