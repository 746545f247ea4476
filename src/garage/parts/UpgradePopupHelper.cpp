#include "garage/parts/UpgradePopupHelper.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Extensions.h"
#include "core/RichTextExtensions.h"
#include "core/widgets/AnimatedButton.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "engine/math/Scalars.h"
#include "engine/scene/SceneObject.h"
#include "garage/parts/UpgradeButtonController.h"
#include "kart/data/PartDef.h"
#include "kart/data/PartStatRow.h"
#include "startup/assets/CommonAssetManager.h"
#include "ui/keys/KeyPointer.h"
#include "ui/popups/PopupManager.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <cmath>

namespace {

std::string StatText(float value, bool isPercentage) {
    constexpr int digits = 2;
    return UpgradePopupHelper::RoundToSignificantDigits(isPercentage ? value * 100 : value, digits) +
           (isPercentage ? "%" : "");
}

std::string GainText(const StatRowContent& row) {
    if (row.Increase == 0)
        return Texts::Of("GARAGE_UPGRADE_MAX");
    return (row.Increase > 0 ? "+" : "") + StatText(row.Increase, row.Percentage);
}

} // namespace

void UpgradePopupHelper::Describe(Description<UpgradePopupHelper>& d) {
    d.Field("displayPart", &UpgradePopupHelper::displayPart, Mark::Required);
    d.Field("description", &UpgradePopupHelper::description, Mark::Required);
    d.Field("rarityText", &UpgradePopupHelper::rarityText, Mark::Required);
    d.Field("coinPrice", &UpgradePopupHelper::coinPrice, Mark::Required);
    d.Field("advice", &UpgradePopupHelper::advice, Mark::Required);
    d.Field("statRowTemplate", &UpgradePopupHelper::statRowTemplate, Mark::Required);
    d.Field("statContainer", &UpgradePopupHelper::statContainer, Mark::Required);
    d.Field("statHeader", &UpgradePopupHelper::statHeader, Mark::Required);
    d.Field("buttons", &UpgradePopupHelper::buttons, Mark::Required);
    d.Field("buttonTitle", &UpgradePopupHelper::buttonTitle, Mark::Required);
    d.Field("coinIcon", &UpgradePopupHelper::coinIcon, Mark::Required);
    d.Field("unequipButton", &UpgradePopupHelper::unequipButton, Mark::Required);
    d.Field("closeButton", &UpgradePopupHelper::closeButton, Mark::Required);
    d.Field("upgradeTutorial", &UpgradePopupHelper::upgradeTutorial, Mark::Required);
    d.Field("equipTutorial", &UpgradePopupHelper::equipTutorial, Mark::Required);
    d.Field("upgradeButton", &UpgradePopupHelper::upgradeButton, Mark::Required);
    d.Field("equipButton", &UpgradePopupHelper::equipButton, Mark::Required);
    d.Method("OnPurchaseButton", &UpgradePopupHelper::OnPurchaseButton);
    d.Method("OnEquipButton", &UpgradePopupHelper::OnEquipButton);
}

std::string UpgradePopupHelper::RoundToSignificantDigits(double value, int digits) {
    if (value == 0)
        return "0.0";
    const double scale = std::pow(10, std::floor(std::log10(std::abs(value))) + 1);
    const double steps = std::pow(10, digits);
    return fmt::to_string(static_cast<float>(scale * Round(value / scale * steps) / steps));
}

void UpgradePopupHelper::OnEnable() {
    MenuTutorialController::OnMenuTutorialStepEnd.Add(this, &UpgradePopupHelper::OnTutorialStepEnd);
    Backend::OnBackendUpdate.Add(this, &UpgradePopupHelper::UpdateUI);
}

void UpgradePopupHelper::OnDisable() {
    MenuTutorialController::OnMenuTutorialStepEnd.Remove(this, &UpgradePopupHelper::OnTutorialStepEnd);
    Backend::OnBackendUpdate.Remove(this, &UpgradePopupHelper::UpdateUI);
}

void UpgradePopupHelper::SetData(const std::string& partName, Function<void()> purchaseAction,
                                 Function<void()> equipAction, bool isEquipped) {
    onPurchaseButton = std::move(purchaseAction);
    onEquipButton = std::move(equipAction);
    displayPart->Init(partName);
    equipButton->object->SetActive(!isEquipped);
    unequipButton->SetActive(isEquipped);
    lesson = Lesson::None;
    UpdateUI();
    RefreshTutorialElements();
}

void UpgradePopupHelper::UpdateUI() {
    displayPart->UpdateUI();
    const PartDef& part = *displayPart->part;
    description->SetText(Texts::Of(part.PartDescription));
    rarityText->SetText(part.GetRarityTranslation());
    rarityText->SetColor(CommonAssetManager::Instance()->LookOf(part.Rarity).Color);

    const std::shared_ptr<User> me = User::Me();
    const BackendPart* owned = me->GetPart(part.Name());
    buttons->SetActive(owned != nullptr);
    SetRows(owned ? owned->GetEffectDescription() : part.GetEffectDescription(0, 0), owned != nullptr);
    advice->SetText(owned ? "" : Texts::Of("GARAGE_PART_FOUND_IN_CHESTS"));
    if (owned)
        ShowPrice(*owned);
    advice->object->SetActive(!advice->GetText().empty());
    RefreshButtons();
}

void UpgradePopupHelper::ShowPrice(const BackendPart& owned) const {
    const PartUpgradePrice* price = owned.NextUpgradePrice();
    buttonTitle->SetActive(price != nullptr);
    coinIcon->SetActive(price != nullptr);
    coinPrice->SetText(price ? RichTextExtensions::GetCurrencyString(price->coins) : Texts::Of("GARAGE_UPGRADE_MAX"));
    if (price && owned.Count < price->parts)
        advice->SetText(Texts::Format(Texts::Of("GARAGE_PART_COPIES_MISSING"), price->parts - owned.Count));
}

// A part that the player lacks has no next level to tell of.
void UpgradePopupHelper::SetRows(std::span<const StatRowContent> rows, bool isOwned) const {
    Extensions::DestroyChildren(*statContainer);
    statHeader->SetActive(isOwned);
    for (const StatRowContent& content : rows) {
        const PartStatRow& row = *CreateFrom(statRowTemplate, statContainer);
        row.TitleText->SetText(content.Title);
        row.ValueText->SetText(StatText(content.Value, content.Percentage));
        row.IncreaseText->SetText(GainText(content));
        row.IncreaseText->object->SetActive(isOwned);
    }
}

void UpgradePopupHelper::OnTutorialStepEnd(const std::string&) {
    if (lesson == Lesson::None)
        RefreshTutorialElements();
}

void UpgradePopupHelper::RefreshTutorialElements() {
    const Ref<MenuTutorialController>& tutorial = MenuTutorialController::Instance();
    if (const TutorialStep* step = tutorial ? tutorial->CurrentStep() : nullptr)
        lesson = step->StepID == "UPGRADEBUTTON" ? Lesson::Upgrade
                 : step->StepID == "EQUIP"       ? Lesson::Equip
                                                 : Lesson::None;
    RefreshButtons();
    // Its button can't be pressed.
    if (closeButton->ActiveSelf())
        EndLesson();
}

void UpgradePopupHelper::EndLesson() const {
    if (lesson != Lesson::None)
        MenuTutorialController::Instance()->CompleteTutorialStep(false, false);
}

// A lesson whose button can't be pressed must not take the others away.
void UpgradePopupHelper::RefreshButtons() const {
    const std::string& name = displayPart->part->Name();
    const std::shared_ptr<User> me = User::Me();
    const bool isBuyable = me->GetPart(name) && me->CanUpgrade(name, true);
    const bool mustUpgrade = lesson == Lesson::Upgrade && isBuyable;
    const bool mustEquip = lesson == Lesson::Equip && equipButton->object->ActiveInHierarchy();
    upgradeTutorial->SetActive(mustUpgrade);
    equipTutorial->SetActive(mustEquip);
    closeButton->SetActive(!mustUpgrade && !mustEquip);
    upgradeButton->SetInteractable(isBuyable && !mustEquip);
    equipButton->SetInteractable(!mustUpgrade);
    KeyPointer::Offer(mustUpgrade ? upgradeButton : mustEquip ? equipButton : Ref<AnimatedButton>());
}

void UpgradePopupHelper::OnPurchaseButton() {
    if (onPurchaseButton)
        onPurchaseButton();
}

void UpgradePopupHelper::OnEquipButton() {
    if (onEquipButton)
        onEquipButton();
    EndLesson();
    // Unless the question about a slot has taken its place.
    if (PopupManager& popups = *PopupManager::Instance(); popups.CurrentOpenPopup() == Get<PopupController>())
        popups.ClosePopup();
}
