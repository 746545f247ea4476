/*
 * Shows one banner for hits taken and another for hits dealt. Both ways in fill their banner with
 * a name, an icon and the name's colours and pass it to DropIn, which sets up its coming and going
 * on the banner's own action handler. A new hit restarts its own banner and leaves the other
 * alone.
 */
#include "race/ui/UIHitController.h"

#include "backend/player/User.h"
#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "social/profile/NameColorer.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/core/WeaponManager.h"

void UIHitHelper::Describe(Description<UIHitHelper>& d) {
    d.Field("name", &UIHitHelper::name, Mark::Required);
    d.Field("icon", &UIHitHelper::icon, Mark::Required);
    d.Field("nameColorer", &UIHitHelper::nameColorer, Mark::Required);
}

void UIHitHelper::SetData(const std::string& shownName, const std::string& weaponID, const User* user) {
    // If no weapon has this ID, the icon keeps its former sprite.
    if (const Ref<WeaponDef> weapon = WeaponManager::Instance()->GetWeaponWithID(weaponID))
        icon->SetSprite(weapon->weaponIcon);
    name->SetText(shownName);
    if (user)
        nameColorer->RefreshColor(*user);
}

void UIHitController::Describe(Description<UIHitController>& d) {
    d.Field("fragRoot", &UIHitController::fragRoot, Mark::Required);
    d.Field("hitRoot", &UIHitController::hitRoot, Mark::Required);
    d.Field("animationLength", &UIHitController::animationLength);
    d.Field("showTime", &UIHitController::showTime);
}

void UIHitController::ShowHit(const User& shooter, const std::string& weaponID) {
    hitRoot->SetData(shooter.Username, weaponID, &shooter);
    DropIn(hitRoot->object);
}

void UIHitController::ShowFrag(const User& hitUser, const std::string& weaponID, int fragCount) {
    // Three hits add "(3)" to the name, a single one adds nothing.
    const std::string count = fragCount > 1 ? "(" + std::to_string(fragCount) + ")" : "";
    fragRoot->SetData(hitUser.Username + count, weaponID, &hitUser);
    DropIn(fragRoot->object);
}

void UIHitController::DropIn(const Ref<SceneObject>& banner) {
    using enum Tessaly::EasingType;
    constexpr Vec3 above{0, 100, 0};
    // Each banner has its own handler, so that the end of an earlier hit doesn't take a new one away.
    Tessaly::ActionHandler& actions = *banner->Get<Tessaly::ActionHandler>();
    // Drops the steps of an earlier showing, whose disable would otherwise end the new one too
    // soon.
    actions.ClearActions();
    banner->SetActive(true);
    // Building a step with a given start also puts the banner there, so the way in is built last.
    actions.Delay(animationLength + showTime)->FadeTo(banner, 1, 0, animationLength, EASE_OUT);
    // The delay runs alongside the way in. By default that takes 0.2 seconds and the rest 0.5, so
    // the banner starts to leave at 0.7 and is off at 0.9.
    actions.Delay(animationLength + showTime)
        ->MoveTo(banner, Vec3::zero, above, animationLength, EASE_OUT)
        ->Disable(banner);
    actions.FadeTo(banner, 0, 1, animationLength, EASE_OUT);
    actions.MoveTo(banner, above, Vec3::zero, animationLength, EASE_OUT);
}
