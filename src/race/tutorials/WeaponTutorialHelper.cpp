/*
 * Runs the hint on the first weapon as a routine that EndTutorial can cut short at any point.
 * ShowVignette starts it: the plate with the text fades in, the vignette follows, and it leaves
 * once no slow motion area holds the player. FirstWeaponConsumed blocks both the hint and the
 * highlight, but is only read here, so callers have to set it.
 */
#include "race/tutorials/WeaponTutorialHelper.h"

#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/Scenes.h"
#include "race/tutorials/RaceVignette.h"
#include "race/tutorials/SlowMotionArea.h"
#include "race/ui/UIController.h"
#include "ui/keys/InputHint.h"

void WeaponTutorialHelper::Describe(Description<WeaponTutorialHelper>& d) {
    d.Field("highlighter", &WeaponTutorialHelper::highlighter, Mark::Required);
    d.Field("tutorialText", &WeaponTutorialHelper::tutorialText, Mark::Required);
    d.Field("vignettePoint", &WeaponTutorialHelper::vignettePoint);
    d.Field("vignetteScale", &WeaponTutorialHelper::vignetteScale);
}

void WeaponTutorialHelper::ToggleHighlight(bool active) {
    // The highlight comes a moment after the weapon, which a quick player has used by then.
    if (active && FirstWeaponConsumed)
        return;
    highlighter->SetActive(active);
    (active ? OnTutorialOpened : OnTutorialClosed).RaiseOnce();
}

void WeaponTutorialHelper::ShowVignette() {
    // A second call while the hint is running changes nothing, so the fades don't start over.
    if (!FirstWeaponConsumed && !hint.Running())
        hint = Start(ShowHint());
}

void WeaponTutorialHelper::EndTutorial() {
    // The routine has to stop first, or it could still bring up the vignette after the fade-out
    // below.
    hint.Stop();
    for (const Ref<SlowMotionArea>& area : Scenes::FindAll<SlowMotionArea>())
        area->Disable();
    const Ref<SceneObject> plate = tutorialText->object->Parent();
    // Drops a fade-in that may still be under way, which would work against the fade to 0.
    plate->Get<Tessaly::ActionHandler>()->ClearActions();
    plate->Get<Tessaly::ActionHandler>()->FadeTo(plate, 0, 0.15f)->Disable(plate);
    ToggleHighlight(false);
    UIController::Instance()->Vignette->FadeOut();
}

Routine WeaponTutorialHelper::ShowHint() {
    tutorialText->SetText(Texts::Of(InputHint::KeyFor("TUTORIAL_WEAPON_DESC")));
    const Ref<SceneObject> plate = tutorialText->object->Parent();
    plate->SetActive(true);
    plate->Get<Tessaly::ActionHandler>()->FadeTo(plate, 1, 0.3f);
    // Counted in real time, so slow motion doesn't stretch the pause.
    co_await RealSeconds(0.5);

    const Ref<RaceVignette> vignette = UIController::Instance()->Vignette;
    vignette->ShowAt(vignettePoint, vignetteScale);
    // Who keeps the weapon must see the road again when the race is back at its speed.
    co_await Until([] { return !SlowMotionArea::PlayerInArea; });
    vignette->FadeOut();
}
