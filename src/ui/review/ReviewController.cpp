/*
 * Opens the rating popup after a promotion and handles the ticket that the platform's review flow
 * needs. When the "LEAGUE_UP" menu state closes, the league is checked, a ticket is requested and
 * the popup opens without waiting for it. The popup later asks whether the ticket is there and, if
 * so, has it launched.
 */
#include "ui/review/ReviewController.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "progression/leagues/LeagueManager.h"
#include "services/platform/Services.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

constexpr std::string_view reviewDisplayedKey = "REVIEW_POPUP_DISPLAYED";

} // namespace

void ReviewController::Describe(Description<ReviewController>& d) {
    d.Field("leagueLevelRequirementMin", &ReviewController::leagueLevelRequirementMin);
    d.Field("leagueLevelRequirementMax", &ReviewController::leagueLevelRequirementMax);
}

void ReviewController::OnEnable() {
    MenuStateController::OnMenuStateClosed.Add(this, &ReviewController::OnMenuStateClosed);
}

void ReviewController::OnDisable() {
    MenuStateController::OnMenuStateClosed.Remove(this, &ReviewController::OnMenuStateClosed);
}

void ReviewController::OnMenuStateClosed(const std::string& menuStateName) {
    if (menuStateName != "LEAGUE_UP")
        return;
    // The league comes from the rating at this moment. Both bounds count: with the defaults 2 and
    // 6, league 6 still asks and league 7 doesn't.
    const int league = LeagueManager::Instance()->GetLeagueIndex(User::Me()->SkillRating);
    if (league >= leagueLevelRequirementMin && league <= leagueLevelRequirementMax)
        TryShowReviewPopup(false);
}

void ReviewController::TryShowReviewPopup(bool forceShowPopup) {
    PopupManager& popups = *PopupManager::Instance();
    // Forcing skips the stored mark, but not the check for an active popup.
    if ((Settings::Int(reviewDisplayedKey) > 0 && !forceShowPopup) || popups.IsPopupActive())
        return;
    // A ticket left from an earlier popup is used again instead of requesting another.
    if (!reviewInfo)
        Start(RequestReviewFlow());
    popups.OpenPopup("RatePopup");
    // Marks the popup as shown whatever the player answers, and saves at once so that a restart
    // doesn't ask again.
    Settings::Set(reviewDisplayedKey, 1);
    Settings::Save();
}

Routine ReviewController::RequestReviewFlow() {
    // The local pointer keeps the service alive while the coroutine is suspended.
    const std::shared_ptr<ReviewService> service = Services::review;
    const auto ticket = co_await service->RequestTicket();
    if (ticket)
        reviewInfo = *ticket;
    else
        Log::Error("ReviewController: " + ticket.error());
}

void ReviewController::LaunchReviewFlow() {
    // The exchange empties reviewInfo before the launch starts, so a ticket is used once and
    // IsReadyToLaunchReviewFlow turns false.
    if (reviewInfo)
        Start(Launch(*std::exchange(reviewInfo, std::nullopt)));
    else
        Log::Error("ReviewController: Could not launch review flow because play review info is null!");
}

Routine ReviewController::Launch(ReviewService::Ticket ticket) {
    const std::shared_ptr<ReviewService> service = Services::review;
    const auto outcome = co_await service->Launch(std::move(ticket));
    if (!outcome)
        Log::Error("ReviewController: " + outcome.error());
}
