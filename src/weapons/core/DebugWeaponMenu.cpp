/*
 * Fills a panel with one button for each weapon of WeaponManager and a last one for a random draw,
 * all of which end in ReceiveItem on the player's kart. The buttons carry the weapon's id as their
 * name, and OnFrame looks that name up in the drop area for the kart's position and distance to
 * set the colours.
 */
#include "weapons/core/DebugWeaponMenu.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "net/game/GameHelper.h"
#include "race/core/LapCheck.h"
#include "weapons/core/WeaponController.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/core/WeaponManager.h"

void DebugWeaponMenu::Describe(Description<DebugWeaponMenu>& d) {
    d.Field("menuItem", &DebugWeaponMenu::menuItem);
    d.Field("distanceText", &DebugWeaponMenu::distanceText, Mark::Required);
    d.Field("randomSprite", &DebugWeaponMenu::randomSprite);
    d.Field("disabledColor", &DebugWeaponMenu::disabledColor);
}

void DebugWeaponMenu::OnStart() {
    // The player's kart has to exist before this panel starts.
    kart = GameHelper::Instance()->GetPlayer()->Kart()->Get<LapCheck>();
    for (const Ref<WeaponDef>& weapon : WeaponManager::Instance()->weapons) {
        // Takes the same way as a box's item, so a kart that already holds a weapon keeps it.
        const auto give = [this, weapon] { kart->Get<WeaponController>()->ReceiveItem(weapon->weaponID); };
        buttons.push_back(AddButton(weapon->weaponID, weapon->weaponIcon, weapon->totalUses == 3 ? "3x" : "", give));
    }
    // Not added to `buttons`, so OnFrame never greys it.
    AddButton("Random", randomSprite, "", [this] { GiveRandomWeapon(); });
}

Ref<Image> DebugWeaponMenu::AddButton(const std::string& name, const Ref<Sprite>& icon, const std::string& label,
                                      Function<void()> click) {
    const Ref<SceneObject> button = SceneObject::Create(menuItem, object);
    button->name = name;
    button->Get<Image>()->SetSprite(icon);
    button->Child(0)->Get<Text>()->SetText(label);
    button->Get<Button>()->clicked.Add(this, std::move(click));
    return button->Get<Image>();
}

void DebugWeaponMenu::GiveRandomWeapon() const {
    // Draws with the kart's present position and distance to the first, read at the click.
    const Ref<WeaponDef> weapon = WeaponManager::Instance()->GetRandomWeapon(
        *kart->GetPlayer(), kart->GetCurrentPosition(), kart->GetDistanceToFirst());
    kart->Get<WeaponController>()->ReceiveItem(weapon->weaponID);
}

void DebugWeaponMenu::OnFrame() {
    if (!kart)
        return;
    const float distance = kart->GetDistanceToFirst();
    const auto* area = WeaponManager::Instance()->GetDraw().GetDropArea(kart->GetCurrentPosition(), distance);
    // Without a drop area for this place all of the weapon buttons are greyed.
    for (const Ref<Image>& button : buttons)
        button->SetColor(area && area->possibleItems.Has(button->object->name) ? Color::white : disabledColor);
    distanceText->SetText(fmt::format("Distance to first: {}", RoundToInt(distance)));
}
