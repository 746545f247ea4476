/*
 * Fills the cup screen with a card for each listed cup and shows the medals won there. OnEnable
 * rebuilds the cards from LevelManager's list, and the count kept along the way tells the scroll
 * view which card to show. CupButtonController also serves as the head of a cup's map, where the
 * parts of a card are missing, so Set checks for them. Clicking an open card stores the cup in
 * LevelManager::selectedCup and opens its map; a locked card answers with a tooltip.
 */
#include "progression/career/menus/CareerCupMenuController.h"

#include "core/Extensions.h"
#include "core/Menus.h"
#include "core/widgets/FillImage.h"
#include "core/widgets/SnappableScrollRect.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/layout/LayoutGroups.h"
#include "engine/interface/layout/LayoutItem.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/CareerProgress.h"
#include "progression/career/FtueCupController.h"
#include "progression/career/menus/CareerUIIndicator.h"
#include "race/core/LevelManager.h"
#include "race/goals/RaceGoalManager.h"
#include "ui/menu/MenuStateController.h"
#include "ui/tooltips/ToolTipManager.h"
#include "ui/tutorial/MenuTutorialController.h"

namespace {

// One goal of each level is the primary one and the rest are secondary. With a goalCount of 3 and
// 10 levels, the texts end in "/10" and "/20".
void ShowMedalCounts(Text& primaryText, Text& secondaryText, int primary, int secondary, int levels) {
    primaryText.SetText(fmt::format("{}/{}", primary, levels));
    secondaryText.SetText(fmt::format("{}/{}", secondary, (CareerLevelDef::goalCount - 1) * levels));
}

void OpenMap(const Ref<CareerCupDef>& cup) {
    // Must be set before the menu opens, since the map reads its cup from here.
    LevelManager::selectedCup = cup;
    MenuStateController::OpenMenu(Menus::careerLevels);
}

} // namespace

void CupButtonController::Describe(Description<CupButtonController>& d) {
    d.Field("cupHeader", &CupButtonController::cupHeader, Mark::Required);
    d.Field("primaryMedalsProgress", &CupButtonController::primaryMedalsProgress, Mark::Required);
    d.Field("secondaryMedalsProgress", &CupButtonController::secondaryMedalsProgress, Mark::Required);
    d.Field("headerBG", &CupButtonController::headerBG, Mark::Required);
    d.Field("trophyImage", &CupButtonController::trophyImage, Mark::Required);
    d.Field("BGImage", &CupButtonController::BGImage);
    d.Field("BGExtender", &CupButtonController::BGExtender);
    d.Field("lockedMaterial", &CupButtonController::lockedMaterial);
    d.Field("unlockedRoot", &CupButtonController::unlockedRoot);
    d.Field("lockedRoot", &CupButtonController::lockedRoot);
    d.Field("newRoot", &CupButtonController::newRoot);
    d.Field("chestsRoot", &CupButtonController::chestsRoot);
}

void CupButtonController::Set(int cupIndex) {
    // The index must name an existing entry that isn't empty; LoadLevels skips the empty ones
    // before it gets here.
    const CareerCupDef& cup = *LevelManager::Instance()->CareerCups.at(cupIndex);
    int primary = 0;
    // Returns the medals of both kinds and writes the primary ones to the pointer: 7 collected
    // with 3 primary leaves 4 secondary.
    const int collected = RaceGoalManager::Instance()->GetCupCollectedMedals(cupIndex, &primary);
    ShowMedalCounts(*primaryMedalsProgress, *secondaryMedalsProgress, primary, collected - primary, cup.LevelCount());
    cupHeader->SetText(Texts::Of(cup.cupName));
    headerBG->SetSprite(cup.cupHeader);
    if (cup.trophySprite)
        trophyImage->SetSprite(cup.trophySprite);
    if (cup.cupImage && BGImage) {
        BGImage->SetSprite(cup.cupImage);
        BGExtender->SetColor(cup.ExtendColor);
    }
    // Stands for chestsRoot as well: a head of the map has neither and is done here.
    if (!newRoot)
        return;
    const int chests = CareerUIIndicator::GetClaimableCareerChestCount(cupIndex);
    chestsRoot->SetActive(chests > 0);
    // The text has to be found even when the line above has just switched its root off.
    chestsRoot->InChildren<Text>(Inactive::Include)->SetText(std::to_string(chests));
    // A cup counts as new until its first primary medal, but a waiting chest takes precedence over
    // that sign.
    newRoot->SetActive(primary <= 0 && chests == 0);
}

// Comes after Set, whose signs for news and chests it takes back. It uses the parts of a card
// without checking, so it isn't for the head of a map.
void CupButtonController::Lock() {
    newRoot->SetActive(false);
    chestsRoot->SetActive(false);
    unlockedRoot->SetActive(false);
    for (const Ref<SpriteGraphic>& image : AllInChildren<SpriteGraphic>())
        image->SetMaterial(lockedMaterial);
    lockedRoot->SetActive(true);
}

void CareerCupMenuController::Describe(Description<CareerCupMenuController>& d) {
    d.Field("scrollRect", &CareerCupMenuController::scrollRect, Mark::Required);
    d.Field("buttonRoot", &CareerCupMenuController::buttonRoot, Mark::Required);
    d.Field("cupButtonPrefab", &CareerCupMenuController::cupButtonPrefab, Mark::Required);
    d.Field("primaryGoalProgress", &CareerCupMenuController::primaryGoalProgress, Mark::Required);
    d.Field("secondaryGoalProgress", &CareerCupMenuController::secondaryGoalProgress, Mark::Required);
}

void CareerCupMenuController::OnEnable() {
    LoadLevels();
    // Needs the index, count and width that LoadLevels has just worked out.
    scrollRect->ShowItem(shownCupIndex);
    if (FtueCupController::Instance()->IsFtueCupFinished())
        MenuTutorialController::QueueOnce("MODE_CAREER_MENU", "tutorial_adventure_shown");
    MenuTutorialController::Instance()->CheckMenuLockedTutorial();
}

void CareerCupMenuController::LoadLevels() {
    Extensions::DestroyChildren(*buttonRoot);
    Log::Info("loaded career cups");
    const std::vector<Ref<CareerCupDef>>& cups = LevelManager::Instance()->CareerCups;
    shownCupIndex = scrollRect->contentCount = 0;
    bool isChestShown = false;
    for (int index = 0; index < std::ssize(cups); ++index) {
        // Cups without a card make positions on the screen differ from indices in the career: if
        // cup 0 is secret, cup 2 is the card at position 1.
        if (!cups[index] || cups[index]->secret)
            continue;
        const bool hasChest = CareerUIIndicator::GetClaimableCareerChestCount(index) > 0;
        // The count before AddButton is the position that this cup's card will take. The first cup
        // with a chest wins, even over a selected cup that came earlier, and once it is found
        // nothing moves the position again.
        if (!isChestShown && (hasChest || cups[index] == LevelManager::selectedCup))
            shownCupIndex = scrollRect->contentCount;
        isChestShown |= hasChest;
        AddButton(index);
    }

    const RaceGoalManager& goals = *RaceGoalManager::Instance();
    ShowMedalCounts(*primaryGoalProgress, *secondaryGoalProgress, goals.GetPrimaryGoalsCompleted(),
                    goals.GetSecondaryGoalsCompleted(), goals.GetCareerLevelCount());
}

void CareerCupMenuController::AddButton(int cupIndex) {
    const Ref<CareerCupDef> cup = LevelManager::Instance()->CareerCups[cupIndex];
    const Ref<CupButtonController> card = CreateFrom(cupButtonPrefab, buttonRoot);
    card->object->name = cup->name;
    card->Set(cupIndex);
    ++scrollRect->contentCount;
    // The distance from one card to the next. The cards share a prefab, so the last one added can
    // speak for all.
    scrollRect->contentWidth = card->Get<LayoutItem>()->Preferred().x + buttonRoot->Get<Row>()->Spacing();
    Event<>& clicked = card->Get<Button>()->clicked;
    if (CareerProgress::IsCupOpen(cupIndex)) {
        clicked.Add(this, [cup] { OpenMap(cup); });
    } else {
        // The card was filled by Set above, so a locked cup still shows its name and medals.
        card->Lock();
        clicked.Add(this, [] { ToolTipManager::Instance()->OpenToolTip(Texts::Of("TOOLTIP_FINISH_PREVIOUS_CUP")); });
    }
}
