#pragma once

#include "backend/player/BackendRecords.h"
#include "core/SingletonBehaviour.h"
#include "engine/animation/Tween.h"
#include "engine/base/Event.h"

#include <optional>
#include <string>
#include <vector>

class ChestItemHelper;
class ChestItemVisualDef;
class RectTransform;
class ScrollView;
class Sprite;
class Text;

/// The screen on which every claimed chest is opened. A claimer calls `PrepareChest`, so that the chest drops, and
/// `OnOpenChest` once the backend's reply is in; the screen then deals the player record's rewards as cards.
class ChestOpenMenuController : public SingletonBehaviour<ChestOpenMenuController> {
public:
    static constexpr const char* menuState = "CHEST_OPEN";

    /// The rewards of the chest of this name have arrived.
    static inline Event<std::string> OnChestCollected;
    static inline Event<> onChestDrop;
    /// A card comes out of the chest of this name.
    static inline Event<std::string> onChestOpen;
    /// A card is dealt, or lands in the summary's row.
    static inline Event<> onChestItemReceived;
    /// The summary of the chest of this name begins.
    static inline Event<std::string> onAllCardsDisplayed;
    /// The player leaves; true if for the garage.
    static inline Event<bool> onViewClose;
    /// "SKIN" or "CARSKIN", and the item's id.
    static inline Event<std::string, std::string> OnCustomizationUnlocked;

    static inline std::string currentChestName;

    static void Describe(Description<ChestOpenMenuController>& d);

    static void PrepareChest(const std::string& chestName);
    /// For the chest that a store item grants; an unknown id stands for the first item.
    static void PreparePurchasableChest(const std::string& purchasableItemID);
    /// `chestPrice` is what the claim cost in gems. It may come at any time after `PrepareChest`, also while the screen
    /// still waits for a change of the menu to end.
    static void OnOpenChest(int chestPrice);

    bool DontDestroy() const override { return false; }
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

    /// A tap: it finishes the card that is being dealt, or else goes on to the next one or to the summary.
    void ShowNextCard();
    void OnClaimButton();
    void OnGarageButton();

    /// How often a chest comes with the contents of one more, for an advertisement. In percent.
    int chestGiftChancePercentage = 30;

private:
    enum class Phase {
        Closed,
        /// The chest drops, and the reply is still to come.
        Waiting,
        /// The cards are made, and wait for the chest to open.
        Received,
        Cards,
        Summary
    };

    struct Grant {
        std::vector<BackendReward> rewards;
        int chestPrice = 0;
    };

    /// Has arrived since the last `PrepareChest`, and is no cards yet.
    static inline std::optional<Grant> waitingGrant;

    static void ShowChestError();

    void ShowChest();
    void Enter(Phase next);
    void TakeGrant();
    void SortRewards();
    void CreateChestItems(std::vector<Ref<ChestItemVisualDef>> looks);
    void AddCard(const Ref<ChestItemHelper>& original, const Ref<ChestItemVisualDef>& look);
    void SizeRow();
    float PlaceInRow(std::size_t index) const;

    void StartCardPhase();
    void DealCard();
    void FinishCard();
    void StartSummary();
    /// Those from this one on.
    void FlyIntoRow(std::size_t first);
    void DropIntoRow(std::size_t index, float delay);
    /// Has an advertisement watched, and puts what that brings into the card's place.
    void OnAdCard();
    void ClaimVideoChest();
    void ShowVideoRewards();
    bool HasBroughtUpgrade() const;
    void CheckGarageHint() const;
    void OpenGarage() const;
    void Leave(bool toGarage);

    bool orderChestContentsByPriority = true;
    bool shuffleChestContents = false;
    std::vector<RewardType> chestOrderType{RewardType::CURRENCY, RewardType::PART, RewardType::SKIN,
                                           RewardType::CAR_SKIN, RewardType::BLUEPRINT};
    float scaleUpDuration = 0.8f, scaleUpRotationDuration = 0.3f;
    Ease scaleUpTweenType = Ease::OutQuad, scaleUpRotationTweenType = Ease::OutQuad;
    /// The largest tilt of a dealt card.
    float cardAngle = 5;
    Vec3 cardTargetScale = Vec3::one;
    float delayBetweenCards = 0.2f, cardTransitionTime = 0.35f;

    /// Each shows in its phase. `rewardsRoot` has the action handler that runs the summary.
    Ref<SceneObject> openRoot, cardsRoot, rewardsRoot;
    /// While the reply is late, and when it is so late that the player may leave without it.
    Ref<SceneObject> waitingSign, giveUpButton;
    Ref<ChestItemHelper> chestItemTemplate, chestAdTemplate;
    Ref<SceneObject> singleItemRoot, tapToContinueText;
    Ref<RectTransform> multipleItemRoot;
    Ref<ScrollView> scrollRect;
    Ref<Text> cardCountText;
    Ref<Sprite> missingContentSprite;

    Phase phase = Phase::Closed;
    std::vector<BackendReward> latestRewards;
    std::vector<Ref<ChestItemHelper>> chestItems;
    /// The last of them, until its advertisement has been watched.
    Ref<ChestItemHelper> adCard;
    /// What it has earned is still to be claimed.
    bool hasWatchedAd = false;
    float showContentTimer = 0;
    std::size_t currentChestItemIndex = 0;
    bool animationPlaying = false;
    Tween::Id currentSequenceID;
    Vec3 currentCardTargetEulerAngles;
};
