#pragma once

#include "engine/base/Function.h"
#include "engine/scene/Component.h"

#include <span>
#include <string>

class AnimatedButton;
class PartStatRow;
class Text;
class UpgradeButtonController;
struct BackendPart;
struct StatRowContent;

/// The popup about one part: what it does, what its next level adds and costs, and whether the kart carries it.
class UpgradePopupHelper : public Component {
public:
    static void Describe(Description<UpgradePopupHelper>& d);
    /// "0.15" for 0.153 and two digits. Halves go to the even digit.
    static std::string RoundToSignificantDigits(double value, int digits);

    void OnEnable() override;
    void OnDisable() override;

    /// `equipAction` also takes the part off.
    void SetData(const std::string& partName, Function<void()> purchaseAction, Function<void()> equipAction,
                 bool isEquipped);

private:
    /// The one button that a tutorial leaves to the player. The press on it ends the tutorial's step.
    enum class Lesson { None, Upgrade, Equip };

    void UpdateUI();
    void ShowPrice(const BackendPart& owned) const;
    void SetRows(std::span<const StatRowContent> rows, bool isOwned) const;
    void OnTutorialStepEnd(const std::string& stepID);
    void RefreshTutorialElements();
    void RefreshButtons() const;
    void EndLesson() const;
    void OnPurchaseButton();
    void OnEquipButton();

    Ref<UpgradeButtonController> displayPart;
    Ref<Text> description, rarityText, coinPrice, advice;
    Ref<PartStatRow> statRowTemplate;
    Ref<SceneObject> statContainer, statHeader, buttons, buttonTitle, coinIcon, unequipButton, closeButton;
    Ref<SceneObject> upgradeTutorial, equipTutorial;
    Ref<AnimatedButton> upgradeButton, equipButton;

    Function<void()> onPurchaseButton, onEquipButton;
    Lesson lesson = Lesson::None;
};
