/*
 * Shows the running event as a button with an icon, a title and the time left. SetEvent rebuilds
 * all of it, both on enabling and whenever the event, the player's record or the texts change.
 * Current decides whether there is anything to show, and its null hides the button. Between those
 * signals the CountDown routine renews the time each second and hides the button when the event
 * runs out.
 */
#include "progression/events/EventButtonController.h"

#include "backend/FindBy.h"
#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "net/transport/NetUtils.h"
#include "progression/career/FtueCupController.h"
#include "progression/events/EventManager.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

/// Each league race spends one, and grants a chest with some coins for it.
constexpr std::string_view coinToken = "leagueEventToken";

/// "60/300": what the event has paid the player so far, and the most that it pays.
std::string CoinsPaid() {
    const SharedData& shared = Shared::sharedData();
    const SharedCurrency* tokens = FindBy(shared.Currencies, &SharedCurrency::Name, coinToken);
    const SharedChestType* chest = Shared::GetChestDef("eventExtraCoins");
    const BackendBalance* left = User::Me()->GetBalanceDef(coinToken);
    // If any part is missing the result is empty, and SetEvent falls back to the event's title.
    if (!tokens || !chest || chest->Drops.empty() || chest->Drops.front().empty() || !left)
        return {};
    const int coins = chest->Drops.front().front().max;
    // The balance counts down from its maximum, so what is gone has been paid out. With 30 tokens
    // at most, 24 left and 10 coins for each, this gives (30 - 24) * 10 = 60 of 30 * 10 = 300.
    return fmt::format("{}/{}", (tokens->MaxAmount - left->Amount) * coins, tokens->MaxAmount * coins);
}

} // namespace

void EventButtonController::EventVizualisation::Describe(::Description<EventVizualisation>& d) {
    d.Field("event", &EventVizualisation::Event, Mark::Required);
    d.Field("icon", &EventVizualisation::Icon, Mark::Required);
    d.Field("title", &EventVizualisation::Title, Mark::Required);
    d.Field("description", &EventVizualisation::Description, Mark::Required);
}

void EventButtonController::Describe(::Description<EventButtonController>& d) {
    d.Field("root", &EventButtonController::root, Mark::Required);
    d.Field("icon", &EventButtonController::icon, Mark::Required);
    d.Field("title", &EventButtonController::title, Mark::Required);
    d.Field("timeText", &EventButtonController::timeText, Mark::Required);
    d.Field("events", &EventButtonController::events);
    d.Method("ShowCurrentEventToolTip", &EventButtonController::ShowCurrentEventToolTip);
}

void EventButtonController::OnEnable() {
    EventManager::OnEventLoaded.Add(this, &EventButtonController::SetEvent);
    Backend::OnBackendUpdate.Add(this, &EventButtonController::SetEvent);
    Texts::changed.Add(this, &EventButtonController::SetEvent);
    // Catches up with whatever changed while the button was disabled and heard nothing.
    SetEvent();
}

void EventButtonController::OnDisable() {
    EventManager::OnEventLoaded.Remove(this, &EventButtonController::SetEvent);
    Backend::OnBackendUpdate.Remove(this, &EventButtonController::SetEvent);
    Texts::changed.Remove(this, &EventButtonController::SetEvent);
}

// Null until the first cup is finished, and also when no entry in the list bears the event's name.
// The result points into that list, so it must not be kept across a change of the list.
const EventButtonController::EventVizualisation* EventButtonController::Current() const {
    return FtueCupController::Instance()->IsFtueCupFinished()
               ? FindBy(events, &EventVizualisation::Event, EventManager::CurrentEvent())
               : nullptr;
}

void EventButtonController::SetEvent() {
    const EventVizualisation* current = Current();
    root->SetActive(current != nullptr);
    // The old routine must end before a new one starts, or each backend update would add another
    // that writes the same text.
    countdown.Stop();
    if (!current)
        return;
    icon->SetSprite(current->Icon);
    const std::string count = current->Event == EventManager::ExtraCoins ? CoinsPaid() : "";
    // Only the coin event shows its count in place of the title.
    title->SetText(count.empty() ? Texts::Of(current->Title) : count);
    countdown = Start(CountDown());
}

Routine EventButtonController::CountDown() {
    while (Current()) {
        // The time is worked out anew from the clock on each pass, so late frames do not add up to
        // an error. Current was asked just before, so an ended event leaves the loop instead of
        // showing a negative time.
        const TimeSpan left = EventManager::Instance()->EndTime() - Time::UtcNow();
        timeText->SetText(
            NetUtils::HumanTimeVerbose(static_cast<float>(left.TotalSeconds()), false, true, true, false));
        co_await Seconds(1);
    }
    root->SetActive(false);
}

void EventButtonController::ShowCurrentEventToolTip() {
    // The event may have ended since the last pass of the countdown, while the button is still
    // visible; then nothing opens.
    if (const EventVizualisation* current = Current())
        ToolTipManager::Instance()->OpenToolTip(Texts::Of(current->Title) + "\n\n" + Texts::Of(current->Description));
}
