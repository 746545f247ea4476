#include "progression/leagues/LeagueViewController.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "core/RichTextExtensions.h"
#include "engine/animation/Ease.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "progression/leagues/LeagueItemHelper.h"
#include "progression/leagues/LeagueManager.h"
#include "progression/leagues/SeasonManager.h"
#include "ui/menu/MenuStateController.h"
#include "ui/tutorial/MenuTutorialController.h"

namespace {

/// Who claims one reward after another finds the road as it was left.
bool IsBackFromClaim() {
    const std::string& previous = MenuStateController::Instance()->previousMenuState;
    return previous == "CHEST_OPEN" || previous == Menus::kartUnlocked;
}

float LeftEndOf(const SceneObject& segment) {
    return segment.Get<RectTransform>()->OffsetMin().x;
}

} // namespace

void LeagueViewController::Describe(Description<LeagueViewController>& d) {
    d.Field("grounds", &LeagueViewController::grounds);
    d.Field("segments", &LeagueViewController::segments);
    d.Field("scrollRect", &LeagueViewController::scrollRect, Mark::Required);
    d.Field("scrollLeftButton", &LeagueViewController::scrollLeftButton, Mark::Required);
    d.Field("scrollRightButton", &LeagueViewController::scrollRightButton, Mark::Required);
    d.Field("leagueIcon", &LeagueViewController::leagueIcon, Mark::Required);
    d.Field("playerName", &LeagueViewController::playerName, Mark::Required);
    d.Field("rank", &LeagueViewController::rank, Mark::Required);
    d.Field("season", &LeagueViewController::season, Mark::Required);
    d.Field("seasonText", &LeagueViewController::seasonText, Mark::Required);
    d.Field("seasonTimeLeftText", &LeagueViewController::seasonTimeLeftText, Mark::Required);
    d.Method("GoToTargetAlignment", &LeagueViewController::GoToTargetAlignment);
}

void LeagueViewController::OnEnable() {
    // A claim whose reply was lost shows only in a later record.
    Backend::OnBackendUpdate.Add(this, &LeagueViewController::ShowProgress);
    LayRoad();
    ShowProgress();
    Ui::LayoutNow();
    Start(PrepareWhatComesNear());
    Start(KeepSeasonFresh());

    const bool isLesson = MenuTutorialController::IsRunning("TROPHY_ROAD");
    scrollRect->horizontal = true;
    if (!IsBackFromClaim()) {
        const int inView = isLesson ? Shared::sharedData().Rank.TrophyRoadTutorial : User::Me()->SkillRating;
        scrollRect->SetPosition({GetRankNormalizedHorizontalPosition(inView), 0});
    }
    scrollRect->horizontal = !isLesson;
}

void LeagueViewController::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &LeagueViewController::ShowProgress);
}

void LeagueViewController::LayRoad() {
    const std::vector<League>& leagues = LeagueManager::Instance()->GetLeagues();
    grounds.Clear();
    segments.Clear();
    for (std::size_t i = 0; i < leagues.size(); ++i) {
        const League* next = i + 1 < leagues.size() ? &leagues[i + 1] : nullptr;
        segments.Add<LeagueItemHelper>()->Set(leagues[i], next, grounds.Add<LeagueGround>());
    }
}

void LeagueViewController::ShowProgress() {
    for (const Ref<SceneObject>& segment : segments.Rows())
        segment->Get<LeagueItemHelper>()->ShowProgress();
    const User& me = *User::Me();
    leagueIcon->SetSprite(LeagueManager::Instance()->GetLeagueIcon(me.SkillRating));
    playerName->SetText(me.Username);
    RichTextExtensions::SetCurrencyText(*rank, me.SkillRating);
}

// A landscape or a kart takes most of a frame's time, so they come one by one: at first while the screen is still
// unseen, and later before they have scrolled into sight.
Routine LeagueViewController::PrepareWhatComesNear() {
    constexpr float beyondTheEdge = 300;
    // The frame that has made the road has done enough.
    co_await EndOfFrame();
    while (true) {
        co_await NextFrame();
        const float reach = HalfOfView() + beyondTheEdge;
        for (const Ref<SceneObject>& segment : segments.Rows()) {
            const float middle = MiddleOfView() - LeftEndOf(*segment);
            if (segment->Get<LeagueItemHelper>()->PrepareBetween(middle - reach, middle + reach))
                break;
        }
    }
}

Routine LeagueViewController::KeepSeasonFresh() {
    constexpr float secondsBetweenUpdates = 60;
    const Ref<SeasonManager> seasons = SeasonManager::Instance();
    while (true) {
        season->SetActive(seasons->HasSeason());
        seasonText->SetText(seasons->GetLocalizedSeasonName());
        seasonTimeLeftText->SetText(seasons->GetLocalizedTimeLeft({}, true));
        co_await Seconds(secondsBetweenUpdates);
    }
}

void LeagueViewController::OnLateFrame() {
    const float offset = PlaceOf(User::Me()->SkillRating) - MiddleOfView();
    scrollLeftButton->SetActive(offset < -HalfOfView());
    scrollRightButton->SetActive(offset > HalfOfView());
}

float LeagueViewController::MiddleOfView() const {
    return scrollRect->viewport->Size().x / 2 - scrollRect->content->AnchoredPosition().x;
}

float LeagueViewController::HalfOfView() const {
    return Get<RectTransform>()->Size().x / 2;
}

float LeagueViewController::PlaceOf(int rank) const {
    const Ref<SceneObject>& segment = segments.Rows()[LeagueManager::Instance()->GetLeagueIndex(rank)];
    return LeftEndOf(*segment) + segment->Get<LeagueItemHelper>()->PlaceOf(rank);
}

float LeagueViewController::GetRankNormalizedHorizontalPosition(int rank) const {
    const float halfView = scrollRect->viewport->Size().x / 2;
    return InverseLerp(halfView, scrollRect->content->Size().x - halfView, PlaceOf(rank));
}

void LeagueViewController::AlignToRank(int rank) {
    if (IsActiveAndEnabled() && !aligning.Running())
        aligning = Start(ScrollTo(GetRankNormalizedHorizontalPosition(rank)));
}

void LeagueViewController::GoToTargetAlignment() {
    AlignToRank(User::Me()->SkillRating);
}

Routine LeagueViewController::ScrollTo(float position) {
    const float from = scrollRect->Position().x;
    for (float time = 0; time < 1;) {
        co_await NextFrame();
        time = std::min(time + Time::Delta(), 1.f);
        scrollRect->SetPosition({Lerp(from, position, Eased(Ease::InOutSine, time)), 0});
    }
}
