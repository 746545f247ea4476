#include "economy/slots/ChestSlotManager.h"

#include "backend/client/Backend.h"
#include "backend/client/OnlineChecker.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/InvokeHelper.h"
#include "core/Menus.h"
#include "economy/chests/ChestManager.h"
#include "economy/claims/ChestClaim.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/currencies/CurrencyManager.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "economy/slots/ChestSlotVisualHelper.h"
#include "economy/slots/EarlyChestPopup.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/scene/SceneObject.h"
#include "progression/career/FtueCupController.h"
#include "progression/pass/ZestPassManager.h"
#include "services/ads/AdManager.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/notifications/LocalNotificationSender.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <algorithm>

namespace {

constexpr const char* earlyOpeningPopup = "ChestEarlyUnlockPopup";
constexpr float secondsBeforeRetry = 0.3f;

/// In the order of their slots.
std::vector<BackendChest> SlotChests() {
    std::vector<BackendChest> chests = User::Me()->Chests;
    std::erase_if(chests,
                  [](const BackendChest& each) { return each.Source != "matchmaking" && each.Source != "test"; });
    return chests;
}

// Chests move down when one is opened, so whatever waits for a reply or a choice remembers the id and not the slot.
std::optional<int> SlotOf(int chestId) {
    const std::vector<BackendChest> chests = SlotChests();
    const auto found = std::ranges::find(chests, chestId, &BackendChest::Id);
    return found == chests.end() ? std::nullopt : std::optional(static_cast<int>(found - chests.begin()));
}

std::optional<BackendChest> FindSlotChest(int chestId) {
    return SlotOf(chestId).and_then(ChestSlotManager::GetChestForSlot);
}

void ShowChest(ChestSlotVisualHelper& slot, const BackendChest& chest) {
    using enum ChestSlotState;
    const SharedChestType* type = Shared::GetChestDef(chest.Name);
    slot.SetChestWaitTime(type ? type->WaitSeconds : 0);
    if (chest.State == ChestState::CLOSED)
        return slot.SetVisualState(START_UNLOCK, chest.Name);
    slot.SetOpenTime(chest.GetDoneTime());
    const ChestSlotState waiting = chest.State == ChestState::QUEUED ? QUEUED : UNLOCKING;
    slot.SetVisualState(chest.CanOpen || slot.RemainingTime() < 0 ? READY : waiting, chest.Name);
}

void Explain(std::string_view textKey) {
    ToolTipManager::Instance()->OpenToolTip(Texts::Of(textKey));
}

} // namespace

void ChestSlotManager::Describe(Description<ChestSlotManager>& d) {
    d.Field("chestSlots", &ChestSlotManager::chestSlots);
    d.Method("OnSlotButtonPressed", &ChestSlotManager::OnSlotButtonPressed);
}

std::optional<BackendChest> ChestSlotManager::GetChestForSlot(int slot) {
    const std::vector<BackendChest> chests = SlotChests();
    return slot >= 0 && slot < std::ssize(chests) ? std::optional(chests[slot]) : std::nullopt;
}

bool ChestSlotManager::AreSlotsFull() {
    return std::ssize(User::Me()->Chests) >= slotCount;
}

void ChestSlotManager::OnEnable() {
    Backend::OnBackendUpdate.Add(this, &ChestSlotManager::OnBackendUpdate);
}

void ChestSlotManager::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &ChestSlotManager::OnBackendUpdate);
}

void ChestSlotManager::OnFocus(bool focused) {
    if (focused)
        claiming = false;
}

void ChestSlotManager::OnBackendUpdate() {
    InitChests(true, true);
    // An earlier attempt, whose replies were lost, has opened it after all.
    PopupManager& popups = *PopupManager::Instance();
    if (popups.IsPopupActiveWithName(earlyOpeningPopup) && !SlotOf(offeredChestId))
        popups.ClosePopup();
}

void ChestSlotManager::InitChests(bool animate, bool scheduleLeagueNotifications) {
    const bool isLoggedIn = Backend::HasLoggedIn();
    const std::vector<BackendChest> chests = isLoggedIn ? SlotChests() : std::vector<BackendChest>();
    const int count = static_cast<int>(std::min(chests.size(), chestSlots.size()));
    const bool hasNewOne = isLoggedIn && std::exchange(previousChestCount, count).value_or(count) < count;
    // While the screen fades, the next chest mustn't take the place of the one that is being opened.
    if (MenuStateController::Instance()->CurrentMenuState() == Menus::home) {
        ShowChests(chests);
        if (hasNewOne && animate)
            chestSlots[count - 1]->PlaySpawnAnimation();
        RefreshTapIndicators();
    }
    if (isLoggedIn && scheduleLeagueNotifications)
        LocalNotificationSender::Instance()->ScheduleLeagueChestAvailableNotification();
}

void ChestSlotManager::ShowChests(const std::vector<BackendChest>& chests) const {
    const int count = static_cast<int>(std::min(chests.size(), chestSlots.size()));
    const int stars = Backend::HasLoggedIn() ? User::Me()->GetBalance("chestTokens") : 0;
    for (int i = 0; i < std::ssize(chestSlots); ++i) {
        if (i < count)
            ShowChest(*chestSlots[i], chests[i]);
        else if (i == count && stars > 0)
            chestSlots[i]->SetVisualState(ChestSlotState::FILLING, {}, stars);
        else
            chestSlots[i]->SetVisualState(ChestSlotState::EMPTY);
    }
}

void ChestSlotManager::RefreshTapIndicators() {
    for (const Ref<ChestSlotVisualHelper>& slot : chestSlots)
        slot->SetCanOpen(IsAnySlot(ChestSlotState::UNLOCKING), IsAnySlot(ChestSlotState::QUEUED));
}

ChestSlotState ChestSlotManager::GetSlotState(int slot) const {
    return chestSlots.at(slot)->GetState();
}

bool ChestSlotManager::IsAnySlot(ChestSlotState state) const {
    return std::ranges::any_of(chestSlots, [state](const auto& slot) { return slot->GetState() == state; });
}

bool ChestSlotManager::CanStartQueue() const {
    return ZestPassManager::IsZestPassActive() && !CanStartOpen() && !IsAnySlot(ChestSlotState::QUEUED);
}

void ChestSlotManager::OnSlotButtonPressed(int slot) {
    if (slot == 0 && !FtueCupController::Instance()->IsFtueCupFinished())
        AnalyticsManager::Instance()->FirstChestTapped();
    using enum ChestSlotState;
    const ChestSlotState state = GetSlotState(slot);
    const std::optional<BackendChest> chest = GetChestForSlot(slot);
    if (state == EMPTY || state == FILLING)
        Explain("TOOLTIP_LEAGUE_CHESTSLOT");
    else if (state == QUEUED)
        Explain("TOOLTIP_IN_QUEUE");
    else if (!chest)
        Log::Error(fmt::format("Didn't find chest for slot {} from User, user chests count: {} (ChestSlotManager)",
                               slot, User::Me()->Chests.size()));
    else if (state == UNLOCKING)
        OfferEarlyOpening(*chest);
    else if (state == START_UNLOCK && !CanStartOpen() && !CanStartQueue())
        Explain("TOOLTIP_MAX_NUMBER_CHEST_UNLOCKING");
    else if (claiming)
        EconomyCall::AskToWait();
    else if (state == START_UNLOCK)
        StartUnlocking(chest->Id);
    else
        Open(*chest);
}

bool ChestSlotManager::TakeRetry() {
    const bool hasOne = requestRetriesLeft > 0;
    requestRetriesLeft = hasOne ? requestRetriesLeft - 1 : maxRequestRetries;
    return hasOne;
}

void ChestSlotManager::StartUnlocking(int chestId) {
    // When only the replies to an earlier attempt were lost, a newer record tells so.
    const std::optional<BackendChest> chest = FindSlotChest(chestId);
    if (!chest || chest->State != ChestState::CLOSED)
        return OnStartAnswered(chestId, true);

    claiming = true;
    const auto call = CanStartOpen() ? &Backend::StartOpenChest : &Backend::StartQueueChest;
    EconomyCall::Send([=](HttpCallback reply) { ((*Backend::Instance()).*call)(chestId, std::move(reply)); },
                      [self = Ref(this), chestId](bool succeeded) {
                          if (self)
                              self->OnStartAnswered(chestId, succeeded);
                      });
}

void ChestSlotManager::OnStartAnswered(int chestId, bool succeeded) {
    // A server that is away has been asked several times by now.
    claiming = !succeeded && OnlineChecker::IsBackendAvailable() && TakeRetry();
    if (!claiming)
        requestRetriesLeft = maxRequestRetries;
    if (succeeded) {
        MenuTutorialController::Instance()->CheckLeagueReminderTutorial();
    } else if (claiming) {
        const auto retry = [self = Ref(this), chestId] {
            if (self)
                self->StartUnlocking(chestId);
        };
        InvokeHelper::Invoke(retry, secondsBeforeRetry);
    } else {
        EconomyCall::ShowError("ERRORPOPUP_CONTENT_ONLINE_TO_CHEST");
    }
}

void ChestSlotManager::Open(const BackendChest& chest) {
    ChestClaim{.owner = this,
               .chestName = chest.Name,
               .send = [id = chest.Id](HttpCallback reply) { Backend::Instance()->OpenChest(id, std::move(reply)); },
               .errorKey = "ERRORPOPUP_CONTENT_CHEST_SLOTS"}
        .Start();
}

void ChestSlotManager::OfferEarlyOpening(const BackendChest& chest) {
    offeredChestId = chest.Id;
    const auto onGemsChosen = [self = Ref(this), id = chest.Id](int price) {
        if (self)
            self->OpenEarly(id, price);
    };
    const auto onAdChosen = [self = Ref(this), id = chest.Id] {
        if (self)
            self->HalveTime(id);
    };
    PopupManager::Instance()
        ->OpenPopup(earlyOpeningPopup)
        ->Get<EarlyChestPopup>()
        ->Setup(ChestManager::Instance()->GetChestSprite(chest.Name), chest.GetDoneTime(), onGemsChosen, onAdChosen);
}

void ChestSlotManager::HalveTime(int chestId) {
    const Ref<EarlyChestPopup> popup = PopupManager::Instance()->CurrentOpenPopup()->Get<EarlyChestPopup>();
    const auto endWaiting = [popup] {
        if (popup)
            popup->ToggleButtonsInteractive(true);
    };
    const auto onEnd = [self = Ref(this), endWaiting, chestId](bool isEarned) {
        const std::optional<BackendChest> chest = FindSlotChest(chestId);
        if (!isEarned || !self || !chest)
            return endWaiting();
        CurrencyAnimationController::Instance()->CacheCurrencyCount();
        const int price = BackendChest::EarlyOpeningPrice(chest->GetDoneTime());
        EconomyCall::Send([=](HttpCallback reply) { Backend::Instance()->VideoChestHalve(chestId, std::move(reply)); },
                          [=](bool succeeded) {
                              endWaiting();
                              if (self)
                                  self->OnTimeHalved(*chest, price, succeeded);
                          });
    };
    RewardedAdController::RewardedVideoPlacementIfAny = "chest_slot_open_or_halve";
    AdManager::Instance()->ShowRewardedAd(onEnd, "chestHalve");
}

void ChestSlotManager::OnTimeHalved(const BackendChest& chest, int price, bool succeeded) {
    PopupManager& popups = *PopupManager::Instance();
    if (!succeeded)
        return EconomyCall::ShowError("ERRORPOPUP_CONTENT_EARLY_CHEST_SLOTS");
    if (const std::optional<BackendChest> halved = FindSlotChest(chest.Id)) {
        if (popups.IsPopupActiveWithName(earlyOpeningPopup) && offeredChestId == chest.Id)
            popups.CurrentOpenPopup()->Get<EarlyChestPopup>()->RefreshTargetTime(halved->GetDoneTime());
        return;
    }
    OnOpenEarlyChest.Raise(price);
    // The player may have gone on meanwhile, and finds the rewards all the same.
    if (!IsActiveAndEnabled() || popups.CurrentOpenPopup())
        return;
    ChestOpenMenuController::PrepareChest(chest.Name);
    ChestOpenMenuController::OnOpenChest(0);
}

void ChestSlotManager::OpenEarly(int chestId, int price) {
    const auto offerAgain = [self = Ref(this), chestId](bool) {
        if (self)
            self->PressSlotOf(chestId);
    };
    if (!CurrencyManager::Instance()->CheckBalance(Currency::gems, price, true, offerAgain))
        return;
    PopupManager::Instance()->ClosePopup();
    const std::optional<BackendChest> chest = FindSlotChest(chestId);
    if (!chest)
        return;
    ChestClaim{.owner = this,
               .chestName = chest->Name,
               .send = [=](HttpCallback reply) { Backend::Instance()->EarlyChestOpen(chestId, std::move(reply)); },
               .errorKey = requestRetriesLeft > 0 ? "" : "ERRORPOPUP_CONTENT_EARLY_CHEST_SLOTS",
               .gemPrice = price,
               .onEnd = [=, this](bool succeeded) { OnEarlyOpeningEnded(chestId, price, succeeded); }}
        .Start();
}

void ChestSlotManager::OnEarlyOpeningEnded(int chestId, int price, bool succeeded) {
    if (succeeded) {
        requestRetriesLeft = maxRequestRetries;
        OnOpenEarlyChest.Raise(price);
    } else if (TakeRetry()) {
        // The slots are hidden behind the chest's screen, so the menu does the waiting until it is back home.
        MenuStateController::Instance()->Start([self = Ref(this), chestId]() -> Routine {
            co_await Seconds(secondsBeforeRetry);
            co_await Until([] { return !MenuStateController::Instance()->IsChanging(); });
            if (self)
                self->PressSlotOf(chestId);
        });
    }
}

void ChestSlotManager::PressSlotOf(int chestId) {
    const std::optional<int> slot = SlotOf(chestId);
    if (slot && IsActiveAndEnabled() && !PopupManager::Instance()->IsPopupActive())
        OnSlotButtonPressed(*slot);
}
