/*
 * Swaps the chest's model, drives its shine and animations, and fades the stage in and out.
 * SetChest rebuilds the model under chestRoot and keeps its animator and renderer for the shine
 * and the opening, so it has to come before OpenChest and MoveChestDown. Open and Close share
 * isOpen and one action queue, which both clear before their own fade.
 */
#include "economy/opening/ChestDisplayController.h"

#include "core/actions/ActionHandler.h"
#include "economy/chests/ChestManager.h"
#include "engine/animation/Animator.h"
#include "engine/describe/Description.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Render.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "presentation/sound/SoundManager.h"

namespace {

constexpr float backdropFadeTime = 0.25f;
constexpr std::string_view openState = "chest_open";

} // namespace

void ChestDisplayController::Describe(Description<ChestDisplayController>& d) {
    d.Field("chestDisplayRoot", &ChestDisplayController::chestDisplayRoot, Mark::Required);
    d.Field("chestRoot", &ChestDisplayController::chestRoot, Mark::Required);
    d.Field("backdrop", &ChestDisplayController::backdrop, Mark::Required);
    d.Field("coveredCamera", &ChestDisplayController::coveredCamera);
    d.Field("chestAnimator", &ChestDisplayController::chestAnimator);
    d.Field("shineInterval", &ChestDisplayController::shineInterval);
    d.Field("shineTime", &ChestDisplayController::shineTime);
}

void ChestDisplayController::OnCreate() {
    instance = this;
    // Taken before MoveChestDown can shrink the root; SetChest goes back to it.
    chestOriginalScale = chestRoot->transform->LocalScale();
    chestDisplayRoot->SetActive(false);
    Render::Rehearse(*chestRoot);
}

void ChestDisplayController::Open(const std::string&) {
    if (std::exchange(isOpen, true))
        return;
    chestDisplayRoot->SetActive(true);
    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    // Drops an unfinished Close, whose last step would switch the stage off again.
    actions.ClearActions();
    actions.FadeTo(backdrop, 0, 1, backdropFadeTime, Tessaly::EasingType::SINE_OUT)->Func([this] {
        coveredCamera->SetEnabled(false);
    });
}

void ChestDisplayController::Close() {
    if (!std::exchange(isOpen, false))
        return;
    chestRoot->SetActive(false);
    // It must draw again before the backdrop turns transparent.
    coveredCamera->SetEnabled(true);
    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    actions.FadeTo(backdrop, 0, backdropFadeTime, Tessaly::EasingType::EASE_OUT)->Disable(chestDisplayRoot);
}

void ChestDisplayController::SetChest(const std::string& chestName) {
    const ChestManager& chests = *ChestManager::Instance();
    // A shrinking still under way would go on changing the scale and at its end hide the new
    // chest.
    Tween::Cancel(shrinking);
    chestRoot->transform->SetLocalScale(chestOriginalScale);
    if (chestAnimator)
        chestAnimator->object->DestroyNow();
    displayChest = chests.GetChestVisuals(chestName)->displayChest;
    chestRoot->SetActive(displayChest);
    if (!displayChest)
        return;
    const Ref<SceneObject> model = SceneObject::Create(chests.GetChestTemplate(chestName), chestRoot);
    chestAnimator = model->Get<Animator>();
    chestRenderer = model->InChildren<MeshRenderer>(Inactive::Include);
    chestAnimator->BeginWith("chest_drop");
    // The first shine passes while the chest rests from its fall.
    constexpr float firstShine = 0.7f;
    // With an interval of 2 s the timer starts at 1.3 and wraps to 0 after 0.7 s, which begins the
    // shine.
    shineTimer = shineInterval - firstShine;
}

void ChestDisplayController::OnFrame() {
    if (isOpen && chestRenderer)
        Shine();
}

void ChestDisplayController::Shine() {
    constexpr float brightest = 0.4f;
    shineTimer = Repeat(shineTimer + Time::Delta(), shineInterval);
    // With the default times, 0.25 s into a shine gives passed = 0.5 and a strength of 0.4 *
    // sin(pi / 2) = 0.4. Outside the shine both are 0.
    const float passed = shineTimer < shineTime ? shineTimer / shineTime : 0;
    chestRenderer->shared[0]->Set("_Offset", Vec4{passed, 0, brightest * std::sin(passed * pi), 0});
}

void ChestDisplayController::OpenChest() {
    // The chest's screen calls this every frame once the lid is due, so the animator's current
    // state serves as the memory of having opened.
    if (!chestAnimator || chestAnimator->Current().name == openState)
        return;
    chestAnimator->Play(openState, 0, 0);
    SoundManager::PlaySound2D("CHEST_BURST");
}

void ChestDisplayController::MoveChestDown() {
    constexpr float seconds = 0.5f;
    shrinking = Tween::Sequence()
                    .Then(Tween::Scale(chestRoot, Vec3::zero, seconds, Ease::InQuad))
                    .Call([root = chestRoot] {
                        // The root may be gone by the end of the tween.
                        if (root)
                            root->SetActive(false);
                    })
                    .Run();
}
