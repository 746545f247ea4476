/*
 * Leads the player from the closed chest through its reward cards to a summary row and out of the
 * screen. PrepareChest names the chest and OnOpenChest stores the granted rewards; the grant waits
 * until the screen is shown, so either may come first. From there phase steers everything: OnFrame
 * moves from the grant to the first card by time, ShowNextCard deals or finishes cards, and
 * StartSummary lets them fall into a row. A video may add further rewards to that row. The
 * currency counters wait for the cards until Leave, or OnDisable in its place, sets them going.
 */
#include "economy/opening/ChestOpenMenuController.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Extensions.h"
#include "core/JsonExtensions.h"
#include "core/Menus.h"
#include "core/actions/ActionHandler.h"
#include "economy/chests/ChestManager.h"
#include "economy/chests/ChestVisualDef.h"
#include "economy/claims/EconomyCall.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/opening/ChestContents.h"
#include "economy/opening/ChestDisplayController.h"
#include "economy/opening/ChestItemHelper.h"
#include "economy/opening/VideoGift.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "garage/panels/GarageTabGroup.h"
#include "presentation/sound/HapticsManager.h"
#include "progression/career/FtueCupController.h"
#include "services/ads/AdManager.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <algorithm>

namespace {

// Seconds after the screen was shown. The first two wait for the rewards.
constexpr float lidOpeningTime = 1.5f;
constexpr float firstCardTime = 1.85f;
constexpr float giveUpTime = 8;

constexpr float cardSpacing = 300;
constexpr float rowMargin = 150;
/// The row slides along for each further card.
constexpr int cardsInSight = 4;
constexpr float slidePerCard = 265;

constexpr const char* garageHintKey = "chest_open_garage_tutorial";

bool IsChestScreenCurrent() {
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    return menu && menu->CurrentMenuState() == ChestOpenMenuController::menuState;
}

} // namespace

void ChestOpenMenuController::Describe(Description<ChestOpenMenuController>& d) {
    using Self = ChestOpenMenuController;
    d.Field("orderChestContentsByPriority", &Self::orderChestContentsByPriority);
    d.Field("shuffleChestContents", &Self::shuffleChestContents);
    d.Field("chestOrderType", &Self::chestOrderType);
    d.Field("scaleUpDuration", &Self::scaleUpDuration);
    d.Field("scaleUpTweenType", &Self::scaleUpTweenType);
    d.Field("scaleUpRotationDuration", &Self::scaleUpRotationDuration);
    d.Field("scaleUpRotationTweenType", &Self::scaleUpRotationTweenType);
    d.Field("cardAngle", &Self::cardAngle);
    d.Field("cardTargetScale", &Self::cardTargetScale);
    d.Field("delayBetweenCards", &Self::delayBetweenCards);
    d.Field("cardTransitionTime", &Self::cardTransitionTime);
    d.Field("openRoot", &Self::openRoot, Mark::Required);
    d.Field("cardsRoot", &Self::cardsRoot, Mark::Required);
    d.Field("rewardsRoot", &Self::rewardsRoot, Mark::Required);
    d.Field("waitingSign", &Self::waitingSign, Mark::Required);
    d.Field("giveUpButton", &Self::giveUpButton, Mark::Required);
    d.Field("chestAdTemplate", &Self::chestAdTemplate, Mark::Required);
    d.Field("chestGiftChancePercentage", &Self::chestGiftChancePercentage);
    d.Field("chestItemTemplate", &Self::chestItemTemplate, Mark::Required);
    d.Field("singleItemRoot", &Self::singleItemRoot, Mark::Required);
    d.Field("tapToContinueText", &Self::tapToContinueText, Mark::Required);
    d.Field("multipleItemRoot", &Self::multipleItemRoot, Mark::Required);
    d.Field("scrollRect", &Self::scrollRect, Mark::Required);
    d.Field("cardCountText", &Self::cardCountText, Mark::Required);
    d.Field("missingContentSprite", &Self::missingContentSprite, Mark::Required);
    d.Method("ShowNextCard", &Self::ShowNextCard);
    d.Method("OnClaimButton", &Self::OnClaimButton);
    d.Method("OnGarageButton", &Self::OnGarageButton);
}

void ChestOpenMenuController::PrepareChest(const std::string& chestName) {
    currentChestName = chestName;
    // A grant left from the former chest would otherwise be dealt out of this one.
    waitingGrant.reset();
    // A screen that is already current may get no OnEnable, so it is restarted directly.
    if (IsChestScreenCurrent())
        Instance()->ShowChest();
    // During a change this takes the place of a request to leave, which may be waiting.
    if (!IsChestScreenCurrent() || MenuStateController::Instance()->IsChanging())
        MenuStateController::OpenMenu(menuState);
}

void ChestOpenMenuController::PreparePurchasableChest(const std::string& purchasableItemID) {
    const std::vector<SharedPurchasableItem>& items = Shared::sharedData().PurchasableItems;
    const auto named = std::ranges::find(items, purchasableItemID, &SharedPurchasableItem::Name);
    // An item that isn't listed falls back to the first one. The chest's name is the typeInfo of
    // the item's first reward; at() throws if there is no item or no reward.
    PrepareChest((named == items.end() ? items.at(0) : *named).rewards.at(0).typeInfo);
}

void ChestOpenMenuController::OnOpenChest(int chestPrice) {
    if (User::Me()->Rewards.empty())
        return ShowChestError();
    waitingGrant = {User::Me()->Rewards, chestPrice};
    // If the screen isn't up yet, the grant stays in waitingGrant until OnEnable takes it.
    if (IsChestScreenCurrent())
        Instance()->TakeGrant();
    // Raised even while the grant still waits for the screen.
    OnChestCollected.Raise(currentChestName);
}

void ChestOpenMenuController::ShowChestError() {
    // Asked again when the popup closes, because the player may have left the screen by then.
    const auto goBack = [](bool) {
        if (IsChestScreenCurrent())
            MenuStateController::Instance()->BackInHierarchy();
    };
    PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_CONTENT_CHEST_ERROR"), Texts::Of("POPUP_TITLE_ERROR"),
                                         goBack);
}

void ChestOpenMenuController::OnEnable() {
    // ShowChest comes first, since TakeGrant does nothing unless the phase is Waiting.
    ShowChest();
    TakeGrant();
}

void ChestOpenMenuController::OnDisable() {
    // The sequence would otherwise call FinishCard on a closed screen.
    Tween::Cancel(currentSequenceID);
    // Whatever else has closed the screen must not leave the counters waiting for its cards.
    const Ref<CurrencyAnimationController>& counters = CurrencyAnimationController::Instance();
    // Leave sets Closed itself before it starts the counters. The comparison depends on the order
    // in which Phase lists its values, so keep that in mind when adding one.
    if (std::exchange(phase, Phase::Closed) > Phase::Waiting && counters && !object->ActiveSelf())
        counters->ExecuteAnimations();
}

void ChestOpenMenuController::ShowChest() {
    // Pending tweens and actions go before the cards that they move. The list is emptied along
    // with them, so that no index can reach a destroyed card.
    Tween::Cancel(currentSequenceID);
    rewardsRoot->Get<Tessaly::ActionHandler>()->ClearActions();
    for (const Ref<ChestItemHelper>& card : std::exchange(chestItems, {}))
        card->object->Destroy();
    hasWatchedAd = false;
    // The waiting, lid and card times all count from here.
    showContentTimer = 0;
    waitingSign->SetActive(false);
    giveUpButton->SetActive(false);
    Enter(Phase::Waiting);
    ChestDisplayController::Instance()->SetChest(currentChestName);
    onChestDrop.Raise();
}

void ChestOpenMenuController::Enter(Phase next) {
    // Received and Closed match none of the three roots, so entering Received hides them all.
    // Leave and OnDisable set phase directly instead, which leaves the roots as they are while the
    // screen goes away.
    phase = next;
    openRoot->SetActive(phase == Phase::Waiting);
    cardsRoot->SetActive(phase == Phase::Cards);
    rewardsRoot->SetActive(phase == Phase::Summary);
}

void ChestOpenMenuController::OnFrame() {
    showContentTimer += Time::Delta();
    ChestDisplayController& display = *ChestDisplayController::Instance();
    if (phase == Phase::Waiting) {
        // The sign appears only when the first card is overdue, so a quick reply never shows it.
        waitingSign->SetActive(showContentTimer > firstCardTime);
        giveUpButton->SetActive(showContentTimer > giveUpTime);
    } else if (phase == Phase::Received) {
        // With a grant after 0.5 s the lid opens at 1.5 s and the first card comes at 1.85 s. With
        // one after 3 s both times have passed, and both happen in the next frame.
        if (showContentTimer > lidOpeningTime)
            display.OpenChest();
        // Without a model there is no fall or opening to wait for.
        if (showContentTimer > firstCardTime || !display.DoesDisplayChest())
            StartCardPhase();
    }
}

void ChestOpenMenuController::TakeGrant() {
    // Both OnEnable and OnOpenChest call this; whichever finds the grant and the waiting screen
    // together goes on.
    if (!waitingGrant || phase != Phase::Waiting)
        return;
    // Emptied as it is taken, so that a grant is dealt only once.
    Grant grant = *std::exchange(waitingGrant, std::nullopt);
    // This comes before the cards are made, because AddCard attaches them to the counters.
    // ShowVideoRewards keeps the same order.
    CurrencyAnimationController::Instance()->SetNewCurrencies({{Currency::gems, grant.chestPrice}});
    latestRewards = std::move(grant.rewards);
    SortRewards();
    CreateChestItems(ChestContents::ParseChestContents(latestRewards, missingContentSprite));
    Enter(Phase::Received);
    HapticsManager::PlayHaptic(ZestHapticType::OpenChest);
}

void ChestOpenMenuController::SortRewards() {
    Log::Info("Parse chest rewards: " + JsonExtensions::GetJsonString(latestRewards));
    if (!orderChestContentsByPriority)
        return;
    for (const BackendReward& reward : latestRewards)
        if (reward.Type == RewardType::SKIN || reward.Type == RewardType::CAR_SKIN)
            OnCustomizationUnlocked.Raise(reward.Type == RewardType::SKIN ? "SKIN" : "CARSKIN", reward.TypeInfo);
    ChestContents::Sort(latestRewards, chestOrderType);
    Log::Info("Order chest rewards: " + JsonExtensions::GetJsonString(latestRewards));
}

void ChestOpenMenuController::CreateChestItems(std::vector<Ref<ChestItemVisualDef>> looks) {
    Log::Info(fmt::format("Create chest items: {}", looks.size()));
    // This mixes only the cards; latestRewards keeps the order that SortRewards gave it.
    if (shuffleChestContents)
        Random::looks.Shuffle(looks);
    for (const Ref<ChestItemVisualDef>& look : looks)
        AddCard(chestItemTemplate, look);
    SizeRow();
}

void ChestOpenMenuController::AddCard(const Ref<ChestItemHelper>& original, const Ref<ChestItemVisualDef>& look) {
    const Ref<ChestItemHelper> card = CreateFrom(original, multipleItemRoot->object);
    card->SetContent(look, true);
    chestItems.push_back(card);
    // Only items that have a counter, looked up by their id in lower case, are attached to one.
    if (const auto counter = CurrencyAnimationController::Instance()->CounterOf(Texts::Lower(look->itemID)))
        counter->AddToChestItemHelperList(card);
}

void ChestOpenMenuController::SizeRow() {
    const int count = int(chestItems.size());
    // Off while the row is placed and slid by hand. FlyIntoRow turns it on again for rows longer
    // than cardsInSight.
    scrollRect->SetEnabled(false);
    multipleItemRoot->SetSize(Axis::Horizontal, float(count) * cardSpacing + rowMargin);
    // Shifts a long row so that its first four cards are centred. Six cards give a width of 1950
    // and a shift of 300, which puts those four at -450, -150, 150 and 450.
    multipleItemRoot->SetAnchoredPosition({float(std::max(count - cardsInSight, 0)) * cardSpacing / 2, 0});
}

float ChestOpenMenuController::PlaceInRow(std::size_t index) const {
    // Places are centred on the row: four cards stand at -450, -150, 150 and 450. They depend on
    // the number of cards, so each change of it moves them all. The list must not be empty, as its
    // unsigned size less one would wrap round.
    return (float(index) - float(chestItems.size() - 1) / 2) * cardSpacing;
}

void ChestOpenMenuController::StartCardPhase() {
    ChestDisplayController::Instance()->MoveChestDown();
    // ShowNextCard ignores calls in any other phase, so this must come before it.
    Enter(Phase::Cards);
    currentChestItemIndex = 0;
    animationPlaying = false;
    // With no cards at all this goes straight to the summary.
    ShowNextCard();
}

void ChestOpenMenuController::ShowNextCard() {
    if (phase != Phase::Cards)
        return;
    // While a card moves, the index is its own; once FinishCard has run, it is that of the next.
    // So one call completes a moving card and another deals the next. After the last of three
    // cards the index is 3 and the summary starts.
    if (animationPlaying) {
        chestItems[currentChestItemIndex]->SkipReveal();
        FinishCard();
    } else if (currentChestItemIndex < chestItems.size()) {
        DealCard();
    } else {
        StartSummary();
    }
}

void ChestOpenMenuController::DealCard() {
    animationPlaying = true;
    tapToContinueText->SetActive(false);
    // Only hidden, since the summary uses the same card again.
    if (currentChestItemIndex > 0)
        chestItems[currentChestItemIndex - 1]->object->SetActive(false);
    // Counts the cards still to come after this one: the first of five shows 4.
    cardCountText->SetText(std::to_string(chestItems.size() - currentChestItemIndex - 1));

    ChestItemHelper& card = *chestItems[currentChestItemIndex];
    card.object->SetParent(singleItemRoot, Keep::Local);
    card.object->SetActive(true);
    // The scale tween below starts from here.
    card.transform->SetLocalScale(Vec3::zero);
    card.Reveal();
    card.ShowAnimation();
    currentCardTargetEulerAngles = {0, 0, Random::looks.Float(-cardAngle, cardAngle)};
    Tween::Rotate(card.CardRoot(), currentCardTargetEulerAngles, scaleUpRotationDuration, scaleUpRotationTweenType);
    Tween::Scale(card.object, cardTargetScale, scaleUpDuration, scaleUpTweenType);
    // Set to end the card after the whole rotation time and half of the scaling time; FinishCard
    // then puts both at their targets. With 0.4 s and 0.2 s that would be after 0.5 s.
    currentSequenceID =
        Tween::Sequence().Wait(scaleUpRotationDuration + scaleUpDuration / 2).Call([this] { FinishCard(); }).Run();
    onChestOpen.Raise(currentChestName);
    onChestItemReceived.Raise();
}

void ChestOpenMenuController::FinishCard() {
    const ChestItemHelper& card = *chestItems[currentChestItemIndex];
    // When a tap finishes the card early, the waiting sequence would otherwise finish it again and
    // skip the next one.
    Tween::Cancel(currentSequenceID);
    // Tweens still running would overwrite the final pose set below.
    Tween::CancelAll(card.object);
    Tween::CancelAll(card.CardRoot());
    card.CardRoot()->transform->SetLocalRotation(Quat::FromEuler(currentCardTargetEulerAngles));
    card.transform->SetLocalScale(cardTargetScale);
    // From here on the index names the next card, or equals the size after the last.
    ++currentChestItemIndex;
    animationPlaying = false;
    tapToContinueText->SetActive(true);
}

void ChestOpenMenuController::StartSummary() {
    Enter(Phase::Summary);
    if (VideoGift::IsDrawn(currentChestName, chestGiftChancePercentage)) {
        // The ad card has to be the last one, as ShowVideoRewards removes it with pop_back.
        AddCard(chestAdTemplate, ChestManager::Instance()->GetChestItemVisualDef("CHEST_AD"));
        adCard = chestItems.back();
        adCard->InChildren<Button>(Inactive::Include)->clicked.Add(this, &ChestOpenMenuController::OnAdCard);
        // The additional card changes the row's width and every place in it.
        SizeRow();
    }
    FlyIntoRow(0);
    onAllCardsDisplayed.Raise(currentChestName);
    // One invitation at a time.
    if (!adCard)
        CheckGarageHint();
}

void ChestOpenMenuController::FlyIntoRow(std::size_t first) {
    // Cards before first already stand in the row, so the delays count from first: with first = 4,
    // card 4 falls at once and card 5 one delay later.
    for (std::size_t i = first; i < chestItems.size(); ++i)
        DropIntoRow(i, float(i - first) * delayBetweenCards);
    // A row that is all in sight would be pulled to the left edge.
    if (chestItems.size() > cardsInSight)
        rewardsRoot->Get<Tessaly::ActionHandler>()
            ->Delay(delayBetweenCards * float(chestItems.size() - first))
            ->Func([this] { scrollRect->SetEnabled(true); });
}

void ChestOpenMenuController::DropIntoRow(std::size_t index, float delay) {
    constexpr float startHeight = 600;
    const Ref<ChestItemHelper>& card = chestItems[index];
    card->object->SetParent(multipleItemRoot->object, Keep::Local);
    card->object->SetActive(true);
    // Built anew without details, from the player's present counts.
    card->SetContent(false);
    card->SkipReveal();
    // On a tall screen it would be seen waiting for its turn.
    card->transform->SetLocalScale(Vec3::zero);
    // Takes away the random tilt from DealCard.
    card->CardRoot()->transform->SetLocalRotation({});

    Tessaly::ActionHandler& actions = *rewardsRoot->Get<Tessaly::ActionHandler>();
    const float x = PlaceInRow(index);
    // Makes the card visible just as its fall, queued below with the same delay, begins.
    actions.Delay(delay)->Func([card] { card->transform->SetLocalScale(Vec3::one); });
    actions.Delay(delay)
        ->MoveTo(card->object, {x, startHeight, 0}, {x, 0, 0}, cardTransitionTime, Tessaly::EasingType::SINE_OUT)
        ->Func([card] {
            card->ShowAnimation();
            onChestItemReceived.Raise();
        });
    if (index < cardsInSight)
        return;
    // Each card past the fourth moves the row by one step. Of six cards, the fifth slides it from
    // 265 to 0 and the sixth from 0 to -265.
    const float from = (float(chestItems.size() - cardsInSight) / 2 - float(index - cardsInSight)) * slidePerCard;
    const auto slide = [row = multipleItemRoot, from](const Ref<SceneObject>&, float share) {
        row->SetAnchoredPosition({from - share * slidePerCard, 0});
    };
    // Takes half the gap between two cards, so that one slide is over before the next begins.
    actions.Delay(delay)->Func(object, {}, slide, delayBetweenCards / 2);
}

bool ChestOpenMenuController::HasBroughtUpgrade() const {
    return std::ranges::any_of(latestRewards, [](const BackendReward& reward) {
        return reward.Type == RewardType::PART && User::Me()->CanUpgrade(reward.TypeInfo, true);
    });
}

void ChestOpenMenuController::CheckGarageHint() const {
    // The key is used up only when the hint is shown, so a chest that brings no possible upgrade
    // leaves it for a later one.
    if (Settings::Int(garageHintKey) != 0 ||
        User::Me()->SkillRating < Shared::sharedData().Rank.ChestOpenToGarageTutorial || !HasBroughtUpgrade())
        return;
    Settings::Set(garageHintKey, 1);
    MenuTutorialController::Instance()->OpenGarageFromChestView();
}

void ChestOpenMenuController::OnAdCard() {
    if (phase != Phase::Summary || AdManager::VideoRequestActive())
        return;
    // The video was watched but its claim didn't go through, so the player may claim again without
    // another video.
    if (hasWatchedAd)
        return ClaimVideoChest();
    RewardedAdController::RewardedVideoPlacementIfAny = "chest_open_menu";
    const auto onEnd = [self = Ref(this)](bool isEarned) {
        // The assignment is intended: it stores whether the reward was earned, then tests it. The
        // screen may have closed or changed its phase during the video.
        if (self && self->phase == Phase::Summary && (self->hasWatchedAd = isEarned))
            self->ClaimVideoChest();
    };
    AdManager::Instance()->ShowRewardedAd(onEnd, adCard->Look()->itemID);
}

void ChestOpenMenuController::ClaimVideoChest() {
    // Keeps a second tap from sending another claim while this one is under way.
    adCard->InChildren<Button>()->SetInteractable(false);
    const auto onOutcome = [self = Ref(this), card = adCard](bool succeeded) {
        // Who has left finds the rewards all the same.
        if (!self || !card || self->phase != Phase::Summary)
            return;
        // Given back before the outcome is known to matter, so that a failed claim can be repeated
        // from the same card.
        card->InChildren<Button>()->SetInteractable(true);
        if (succeeded)
            self->ShowVideoRewards();
        else
            EconomyCall::ShowError("ERRORPOPUP_CONTENT_VIDEO_ERROR");
    };
    EconomyCall::Send(
        [](HttpCallback reply) {
            Backend::Instance()->VideoUpgrade(Shared::sharedData().Settings.VideoRewardChest, std::move(reply));
        },
        onOutcome);
}

void ChestOpenMenuController::ShowVideoRewards() {
    CurrencyAnimationController::Instance()->SetNewCurrencies();
    // latestRewards holds only the video's rewards for now, so that SortRewards doesn't announce
    // the chest's own a second time.
    const std::vector<BackendReward> fromChest = std::exchange(latestRewards, User::Me()->Rewards);
    SortRewards();
    adCard->object->Destroy();
    chestItems.pop_back();
    hasWatchedAd = false;

    const std::size_t first = chestItems.size();
    for (const Ref<ChestItemVisualDef>& look : ChestContents::ParseChestContents(latestRewards, missingContentSprite))
        AddCard(chestItemTemplate, look);
    // Both sets together again, because HasBroughtUpgrade looks through all that the visit has
    // brought.
    latestRewards.insert(latestRewards.end(), fromChest.begin(), fromChest.end());
    // Drops falls and slides still queued for the old row. The loop below gives the earlier cards
    // the full size and place that those might not have reached.
    rewardsRoot->Get<Tessaly::ActionHandler>()->ClearActions();
    SizeRow();
    for (std::size_t i = 0; i < first; ++i) {
        chestItems[i]->transform->SetLocalScale(Vec3::one);
        // With three earlier cards and two new ones, the first card now belongs at -600, where
        // beside the ad card it stood at -450.
        chestItems[i]->Get<RectTransform>()->SetAnchoredPosition({PlaceInRow(i), 0});
    }
    FlyIntoRow(first);
}

void ChestOpenMenuController::OnClaimButton() {
    Leave(false);
}

void ChestOpenMenuController::OnGarageButton() {
    Leave(true);
}

void ChestOpenMenuController::OpenGarage() const {
    MenuStateController::OpenMenu(Menus::garage);
    // With the first cup's chests the guide shows the way to the parts.
    const MenuStateController& menu = *MenuStateController::Instance();
    // The menu may not have changed to the garage yet, in which case its tabs are left alone.
    if (menu.CurrentMenuState() == Menus::garage && HasBroughtUpgrade() &&
        !currentChestName.contains(FtueCupController::baseChestName))
        menu.GetMenuState(Menus::garage)->InChildren<GarageTabGroup>()->ShowParts();
}

void ChestOpenMenuController::Leave(bool toGarage) {
    // A second tap finds Closed and does nothing. Setting it before the menu changes also tells
    // OnDisable that the counters are taken care of here.
    if (std::exchange(phase, Phase::Closed) == Phase::Closed)
        return;
    if (toGarage)
        OpenGarage();
    else
        MenuStateController::Instance()->BackInHierarchy();
    onViewClose.Raise(toGarage);
    CurrencyAnimationController::Instance()->ExecuteAnimations();
}
