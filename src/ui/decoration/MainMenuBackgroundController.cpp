/*
 * Dresses the menu background for the current special event when it is created, and then follows
 * the menu's state changes. Before a change it fades in or out, and with the change it takes on
 * the new screen's scroll speed. The look is chosen only once, so an event that begins later shows
 * when the object is next created.
 */
#include "ui/decoration/MainMenuBackgroundController.h"

#include "core/actions/ActionHandler.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "progression/events/SpecialEventManager.h"
#include "ui/decoration/MenuMotion.h"
#include "ui/menu/MenuStateController.h"

#include <algorithm>
#include <set>

void MainMenuBackgroundController::BackgroundElements::Describe(Description<BackgroundElements>& d) {
    d.Field("eventName", &BackgroundElements::eventName);
    d.Field("backgroundImage", &BackgroundElements::backgroundImage);
    d.Field("backgroundSprite", &BackgroundElements::backgroundSprite);
    d.Field("backgroundVignette", &BackgroundElements::backgroundVignette);
    d.Field("glowSpriteColor", &BackgroundElements::glowSpriteColor);
}

void MainMenuBackgroundController::Describe(Description<MainMenuBackgroundController>& d) {
    using Self = MainMenuBackgroundController;
    d.Field("BackgroundImages", &Self::BackgroundImages);
    d.Field("scroll", &Self::scroll, Mark::Required);
    d.Field("backgroundImage1", &Self::backgroundImage1, Mark::Required);
    d.Field("backgroundImage2", &Self::backgroundImage2, Mark::Required);
    d.Field("vignettes", &Self::vignettes);
    d.Field("backgroundMaterials", &Self::backgroundMaterials);
    d.Field("characterGlowSprite", &Self::characterGlowSprite);
    d.Field("menuStateBackgroundSettings", &Self::menuStateBackgroundSettings);
}

void MainMenuBackgroundController::OnCreate() {
    ReportRepeatedLooks();
    const std::string event = SpecialEventManager::CurrentSpecialEventId();
    // Takes the first look with this name, so a repeated one that was reported above is never
    // used. If none fits, the images keep what they have.
    const auto look = std::ranges::find(BackgroundImages, event, &BackgroundElements::eventName);
    if (look == BackgroundImages.end())
        Log::Error("Did not find background image with name: " + event);
    else
        Apply(*look);
}

void MainMenuBackgroundController::ReportRepeatedLooks() const {
    std::set<std::string> names;
    for (const BackgroundElements& look : BackgroundImages)
        if (!names.insert(look.eventName).second)
            Log::Error("Background image with name: " + look.eventName + " already exists.");
}

void MainMenuBackgroundController::Apply(const BackgroundElements& look) {
    backgroundImage1->SetSprite(look.backgroundSprite);
    backgroundImage2->SetSprite(look.backgroundSprite);
    for (const Ref<Image>& vignette : vignettes)
        vignette->SetSprite(look.backgroundVignette);
    // The materials get the plain texture, while the images above take sprites.
    for (const Ref<Material>& material : backgroundMaterials)
        material->Set("_MainTex", look.backgroundImage);
    // The glow isn't marked as required, so a scene may leave it out.
    if (characterGlowSprite)
        characterGlowSprite->color = look.glowSpriteColor;
}

void MainMenuBackgroundController::OnEnable() {
    using Self = MainMenuBackgroundController;
    // Paired with the removal in OnDisable. Without that, a disabled background would still react,
    // and enabling it again would add the handlers twice.
    MenuStateController::OnBeforeMenuStateChanged.Add(this, &Self::OnBeforeMenuStateChanged);
    MenuStateController::OnMenuStateChanged.Add(this, &Self::OnMenuStateChanged);
}

void MainMenuBackgroundController::OnDisable() {
    using Self = MainMenuBackgroundController;
    MenuStateController::OnBeforeMenuStateChanged.Remove(this, &Self::OnBeforeMenuStateChanged);
    MenuStateController::OnMenuStateChanged.Remove(this, &Self::OnMenuStateChanged);
}

void MainMenuBackgroundController::OnBeforeMenuStateChanged(const std::string& opening, const std::string& closing) {
    constexpr float fadingTime = 0.18f;
    // Computed from the opening screen alone: one that shows a display hides the background. The
    // id must belong to a known state, as the result is used unchecked.
    const bool isShown = !MenuStateController::Instance()->GetMenuState(opening)->ShowsDisplay();
    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    // A fade may still be running if the player changes screens within 0.18 seconds. It is dropped
    // first, so that two fades don't pull the opacity in different directions.
    actions.ClearActions();
    // With no closing screen there is nothing to fade from, so the background is set in 0 seconds.
    actions.FadeTo(object, isShown ? 1 : 0, closing.empty() ? 0 : fadingTime);
}

void MainMenuBackgroundController::OnMenuStateChanged(const std::string& id) {
    // Looked up with find, since indexing would add a missing screen with speed 0 and stop the
    // pattern.
    if (const auto setting = menuStateBackgroundSettings.find(id); setting != menuStateBackgroundSettings.end())
        scroll->speed = setting->second;
}
