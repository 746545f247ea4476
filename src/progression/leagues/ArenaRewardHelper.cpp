/*
 * Fills one card of the trophy road and handles its press. Set takes the reward and chooses
 * between a kart, a plain chest and a feature, then adds the track that opens at the same
 * trophies. ShowState compares the reward with the player's record; Set does not call it, so it
 * has to follow separately. Kart models and the mirrored picture wait until SetNearScreen says
 * that the card is close. A press either explains why there is nothing to take or starts the
 * claim.
 */
#include "progression/leagues/ArenaRewardHelper.h"

#include "backend/client/Backend.h"
#include "backend/config/ABTestManager.h"
#include "backend/data/Currency.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/RichTextExtensions.h"
#include "core/widgets/AnimatedButton.h"
#include "core/widgets/FillImage.h"
#include "economy/chests/ChestManager.h"
#include "economy/claims/ChestClaim.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/layout/LayoutItem.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "garage/karts/GarageKartController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "progression/leagues/LeagueManager.h"
#include "race/core/LevelManager.h"
#include "ui/tooltips/ToolTipController.h"
#include "ui/tooltips/ToolTipManager.h"
#include "ui/tutorial/TutorialUITarget.h"

namespace {

/// The reward that the lesson about the road points at.
constexpr std::string_view lessonChest = "leagueChest0";

// The threshold is a pointer to a member of the rank data, so the number in the hint comes from
// the game data and is not repeated here.
struct RoadFeature {
    std::string_view sprite, titleKey, toolTipKey;
    int SharedRank::* opensAt;
};

constexpr RoadFeature roadFeatures[] = {{"timetrial", "TITLE_TIME_TRIAL", "TOOLTIP_TIMETRIAL", &SharedRank::TimeTrial},
                                        {"teams", "TITLE_TEAMS", "TOOLTIP_TEAMS", &SharedRank::Teams}};

// Null for a sprite that is not in the table; callers then leave the texts empty or show no hint.
const RoadFeature* FeatureOf(const SharedLeagueReward& reward) {
    const auto found = std::ranges::find(roadFeatures, reward.Sprite, &RoadFeature::sprite);
    return found == std::end(roadFeatures) ? nullptr : found;
}

// Without a test segment, and for power points, the plain amount holds. Coins take the coin
// multiplier and any other currency the gem one. The fraction is cut off: 25 coins at 1.5 make 37,
// not 38.
int GrantedAmount(const SharedChestDrop& drop) {
    const EconomyABSetting* segment = ABTestManager::Instance()->GetCurrentEconomyTestSegmentSettings();
    if (!segment || drop.typeInfo == Currency::powerPoints)
        return drop.min;
    return int(float(drop.min) * (drop.typeInfo == Currency::coins ? segment->CoinMultiplier : segment->GemMultiplier));
}

/// What a chest of only this drop is called.
std::string NameOfDrop(const SharedChestDrop& drop) {
    // Upper case makes the comparison independent of how the data spells the type.
    const std::string type = Texts::Upper(drop.type);
    if (type == "CURRENCY")
        return RichTextExtensions::GetCurrencyString(GrantedAmount(drop));
    if (type == "PART")
        return Texts::Format(Texts::Of("ROAD_REWARD_PARTS"), drop.min);
    if (type == "SKIN" || type == "CAR_SKIN" || type == "EMOTE")
        return Texts::Of("ROAD_REWARD_NEW_LOOK");
    return Texts::Of("ROAD_REWARD_CHEST");
}

void SetAllActive(const std::vector<Ref<SceneObject>>& objects, bool active) {
    for (const Ref<SceneObject>& each : objects)
        each->SetActive(active);
}

void ShowHint(const std::string& text) {
    ToolTipManager::Instance()->OpenToolTip(text);
}

} // namespace

void ArenaRewardHelper::CardLook::Describe(Description<CardLook>& d) {
    d.Field("background", &CardLook::background, Mark::Required);
    d.Field("size", &CardLook::size);
}

void ArenaRewardHelper::Describe(Description<ArenaRewardHelper>& d) {
    d.Field("plainCard", &ArenaRewardHelper::plainCard);
    d.Field("kartCard", &ArenaRewardHelper::kartCard);
    d.Field("featureCard", &ArenaRewardHelper::featureCard);
    d.Field("button", &ArenaRewardHelper::button, Mark::Required);
    d.Field("sprite", &ArenaRewardHelper::sprite, Mark::Required);
    d.Field("kartView", &ArenaRewardHelper::kartView, Mark::Required);
    d.Field("kartDisplay", &ArenaRewardHelper::kartDisplay, Mark::Required);
    d.Field("rewardContentText", &ArenaRewardHelper::rewardContentText, Mark::Required);
    d.Field("rewardDescriptionText", &ArenaRewardHelper::rewardDescriptionText, Mark::Required);
    d.Field("toolTip", &ArenaRewardHelper::toolTip, Mark::Required);
    d.Field("arrow", &ArenaRewardHelper::arrow, Mark::Required);
    d.Field("arrowColor", &ArenaRewardHelper::arrowColor);
    d.Field("arrowDisabledColor", &ArenaRewardHelper::arrowDisabledColor);
    d.Field("claimObjs", &ArenaRewardHelper::claimObjs);
    d.Field("claimedObjs", &ArenaRewardHelper::claimedObjs);
    d.Field("lockedObjs", &ArenaRewardHelper::lockedObjs);
    d.Field("tutorialTarget", &ArenaRewardHelper::tutorialTarget, Mark::Required);
    d.Field("extraToolTip", &ArenaRewardHelper::extraToolTip, Mark::Required);
    d.Field("levelImage", &ArenaRewardHelper::levelImage, Mark::Required);
    d.Field("levelText", &ArenaRewardHelper::levelText, Mark::Required);
    d.Field("checkmark", &ArenaRewardHelper::checkmark, Mark::Required);
    d.Field("mirroredPicture", &ArenaRewardHelper::mirroredPicture);
    d.Method("OnButtonClick", &ArenaRewardHelper::OnButtonClick);
}

bool ArenaRewardHelper::IsReached() const {
    // This is the present rating, so a reward that was reached can become unreached again after
    // losses.
    return User::Me()->SkillRating >= reward.TrophyCount;
}

// Features have no chest to record, so the best rating stands in for a claim. At a threshold of
// 500, a player who once had 520 and now has 480 keeps the feature, although IsReached says no.
bool ArenaRewardHelper::IsClaimed() const {
    if (IsFeature())
        return User::BestSkillRating() >= reward.TrophyCount;
    return std::ranges::count(User::Me()->ClaimedChests, reward.ItemID) > 0;
}

void ArenaRewardHelper::Set(const SharedLeagueReward& step) {
    // This has to come first, because everything below reads the reward from the field.
    reward = step;
    // The card may have held a kart before. Without clearing the name, SetNearScreen would bring
    // back the old one.
    kartID.clear();
    kartView->SetActive(false);
    object->name = IsFeature() ? reward.Sprite : reward.ItemID;
    tutorialTarget->elementID = reward.ItemID == lessonChest ? "TROPHY_ROAD3" : "";
    // A chest that the game data does not know is drawn as a feature card too.
    if (const SharedChestType* chest = IsFeature() ? nullptr : Shared::GetChestDef(reward.ItemID))
        ShowChest(*chest);
    else
        ShowFeature();
    ShowTrack();
}

// True only if this call loaded the picture or spawned a kart. The picture goes first and ends the
// call, so a card that needs both gets its kart on the next one. The flag is cleared as it is
// read, so the picture loads once for each Set; while the card is far away the flag stays.
bool ArenaRewardHelper::SetNearScreen(bool isNear) {
    if (isNear && std::exchange(isMirroredPictureDue, false)) {
        levelImage->SetSprite(Assets::Load<Sprite>(mirroredPicture));
        return true;
    }
    return SetKartShown(isNear && !kartID.empty());
}

// Repeating the same state does nothing. Hiding returns false, since it spawns nothing, and each
// new showing spawns the kart again.
bool ArenaRewardHelper::SetKartShown(bool isShown) {
    if (isShown == kartView->ActiveSelf())
        return false;
    kartView->SetActive(isShown);
    if (isShown)
        kartDisplay->SpawnKart(kartID);
    return isShown;
}

void ArenaRewardHelper::ShowCard(const CardLook& look, const Ref<Sprite>& picture, const std::string& label) {
    button->Get<Image>()->SetSprite(look.background);
    // The size belongs to the button's parent, which is what the layout arranges.
    button->object->Parent()->Get<LayoutItem>()->SetLeast(look.size);
    sprite->SetSprite(picture);
    sprite->SetEnabled(bool(picture));
    // A text named in the reward itself takes precedence over the label worked out from its
    // content.
    rewardContentText->SetText(reward.RewardLoc.empty() ? label : Texts::Of(reward.RewardLoc));
    rewardDescriptionText->SetText(Texts::Of(reward.DescriptionLoc));
}

void ArenaRewardHelper::ShowFeature() {
    const RoadFeature* feature = FeatureOf(reward);
    ShowCard(featureCard, LeagueManager::Instance()->GetLeagueRewardSprite(reward.Sprite),
             feature ? Texts::Of(feature->titleKey) : "");
    // An empty text makes ShowState hide the tooltip.
    toolTip->Text = feature ? Texts::Of(feature->toolTipKey) : "";
}

void ArenaRewardHelper::ShowChest(const SharedChestType& chest) {
    const ChestManager& chests = *ChestManager::Instance();
    const Ref<ChestVisualDef> look = chests.GetChestVisuals(chest.Name);
    toolTip->Text = chests.GetInfoText(chest.Name);
    // A car outranks everything else in the chest. Its name is only remembered here, and the card
    // gets no picture, because the kart view takes that place once the card is near.
    if (const SharedChestDrop* drop = chest.TryFindDropOfType("car")) {
        kartID = drop->carName;
        ShowCard(kartCard, {}, KartManager::Instance()->GetKartDef(kartID)->GetLocalizedName());
    } else if (look->displayChest || chest.Drops.empty() || chest.Drops.front().empty()) {
        ShowCard(plainCard, look->icon, Texts::Of("ROAD_REWARD_CHEST"));
    } else {
        // Here the chest has a first drop and is not meant to be shown as a chest, so that drop
        // gives the card its name.
        ShowCard(plainCard, LeagueManager::Instance()->GetLeagueRewardSprite(reward.Sprite),
                 NameOfDrop(chest.Drops.front().front()));
    }
}

void ArenaRewardHelper::ShowState() {
    const bool isClaimed = IsClaimed();
    // A claimed reward never counts as locked, even if the rating has since fallen, so just one of
    // the three groups is active.
    const bool isLocked = !isClaimed && !IsReached();
    SetAllActive(claimedObjs, isClaimed);
    SetAllActive(lockedObjs, isLocked);
    SetAllActive(claimObjs, !isClaimed && !isLocked);
    arrow->SetColor(isLocked ? arrowDisabledColor : arrowColor);
    toolTip->object->SetActive(!isClaimed && !toolTip->Text.empty());
    // A chest can be pressed in any state, since each has an answer. A feature has one only until
    // it is reached.
    button->SetInteractable(!IsFeature() || !IsReached());
    // Follows the rating and not the claim, so a chest that is ready to be claimed has the mark
    // already.
    checkmark->SetActive(IsReached());
}

void ArenaRewardHelper::ShowTrack() {
    const SharedLevel level = LeagueManager::GetLastUnlockedLevel(reward.TrophyCount);
    const bool isMirrored = level.LevelName == LeagueManager::mirroredLevel;
    const Ref<TrackDef> track = LevelManager::Instance()->GetLevel(level.LevelName);
    // The last unlocked level may have opened earlier on the road. For a reward at 400 trophies, a
    // level from 300 shows nothing and a level from 400 is shown.
    const bool opensHere = level.MinRank == reward.TrophyCount && (track || isMirrored);
    extraToolTip->object->SetActive(opensHere);
    // Set before the early return, so that a reused card does not keep the flag from its former
    // reward.
    isMirroredPictureDue = opensHere && isMirrored;
    if (!opensHere)
        return;
    // Without a track this is the mirrored entry, whose picture stays empty until SetNearScreen
    // loads it.
    levelImage->SetSprite(track ? track->trackImage : nullptr);
    levelText->SetText(Texts::Of(track ? track->friendlyName : "TITLE_LEVEL_FLIPPED_TRACKS"));
    extraToolTip->LocalizationKey = track ? "TOOLTIP_TRACK" : "TOOLTIP_FLIPPED_TRACKS";
}

void ArenaRewardHelper::OnButtonClick() {
    Log::Info("try to claim arena reward");
    if (IsFeature()) {
        if (const RoadFeature* feature = FeatureOf(reward))
            ShowHint(Texts::Format(Texts::Of("TOOLTIP_REACH_TO_UNLOCK"), Shared::sharedData().Rank.*feature->opensAt,
                                   Texts::Of(feature->titleKey)));
    } else if (IsClaimed()) {
        ShowHint(Texts::Of("TOOLTIP_REWARD_CLAIMED"));
    } else if (IsReached()) {
        TryClaimReward();
    } else {
        ShowHint(fmt::format("{} {}", reward.TrophyCount, Texts::Of("TOOLTIP_TROPHIES_NEEDED")));
    }
}

// Leaves the card as it is; the claimed look appears at the next ShowState, once the record lists
// the chest. The name is copied into the request, so a later Set cannot redirect it.
void ArenaRewardHelper::TryClaimReward() {
    const auto send = [chest = reward.ItemID](HttpCallback reply) {
        Backend::Instance()->ClaimOnetimeChest(chest, "trophyroad", std::move(reply));
    };
    ChestClaim{.owner = this,
               .chestName = reward.ItemID,
               .send = send,
               .errorKey = "ERRORPOPUP_CONTENT_LEAGUE_REWARD_FAILED",
               .drop = ChestClaim::Drop::WithReply,
               .waitsForConnection = true}
        .Start();
}
