#include "race/ghosts/CareerGhostController.h"

#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "net/game/GameHelper.h"
#include "net/game/MultiplayerCar.h"
#include "presentation/karts/KartEffectsController.h"
#include "presentation/karts/TireVisualController.h"
#include "presentation/karts/WheelEffects2.h"
#include "presentation/sound/KartSoundController.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/ghosts/GhostPlayer.h"
#include "race/ui/MinimapController.h"
#include "race/ui/UIController.h"
#include "social/profile/PlayerNameController.h"

#include <algorithm>

void CareerGhostController::Set(GhostLook ghostLook) {
    look = std::move(ghostLook);
    look.SetOpacity(0);
    renderers = object->AllInChildren<Renderer>();
    std::erase_if(renderers, [](const Ref<Renderer>& renderer) { return !renderer->IsActiveAndEnabled(); });
    SetShown(false);
    Get<GhostPlayer>()->EnableFade(false);
    init = true;
}

void CareerGhostController::OnStart() {
    const std::shared_ptr<Player> player = GameHelper::Instance()->GetPlayer();
    playerKart = player->Kart();
    if (const auto order = GameHelper::Instance()->GetRoom()->SpawnOrder())
        playerPosition = static_cast<int>(std::ranges::find(*order, player->ID) - order->begin());
    playerKart->Get<LapCheck>()->OnPositionChanged.Add(this, &CareerGhostController::OnPositionChanged);
    for (const Ref<SceneObject>& item : Get<MultiplayerCar>()->LinkedItems)
        if (!namePlate && item->Get<PlayerNameController>())
            namePlate = item;
    if (namePlate)
        namePlate->SetActive(false);
}

void CareerGhostController::SetShown(bool shown) {
    for (const Ref<Renderer>& renderer : renderers)
        if (renderer)
            renderer->SetEnabled(shown);
    if (namePlate)
        namePlate->SetActive(shown);
    object->InChildren<KartSoundController>(Inactive::Include)->object->SetActive(shown);
    for (const Ref<TireVisualController>& tire : object->AllInChildren<TireVisualController>())
        tire->SetEnabled(shown);
    for (const Ref<WheelEffects2>& wheel : object->AllInChildren<WheelEffects2>())
        wheel->SetEnabled(shown);
    const Ref<KartEffectsController> effects = object->InChildren<KartEffectsController>();
    effects->SetEnabled(shown);
    if (shown)
        effects->EnableGhost();
    else
        effects->DisableGhost();
}

void CareerGhostController::OnLateFrame() {
    constexpr float earliest = 5;
    if (init) {
        initTimer += Time::Delta();
        if (initTimer >= earliest && IsPlayerFarAhead())
            ActivateGhost();
    }
    if (ghostFadeIn)
        FadeIn();
}

bool CareerGhostController::IsPlayerFarAhead() const {
    const auto isRacer = [](const Ref<LapCheck>& kart) { return kart && kart->IsRacer(); };
    const bool isAlone = std::ranges::count_if(GameHelper::Instance()->Karts(), isRacer) == 1;
    return playerKart && playerPosition <= 1 &&
           (isAlone || GameManager::Instance()->GetDistanceBetweenFirstAndSecond() > activateDistanceToSecond);
}

void CareerGhostController::ActivateGhost() {
    constexpr float opacityPerMetre = 0.01f;
    Log::Info("Activating career ghost!");
    SetShown(true);
    const float distance = Distance(playerKart->transform->Position(), transform->Position());
    alpha = std::clamp(distance * opacityPerMetre, GhostLook::faintest, GhostLook::tint.a);
    init = false;
    ghostFadeIn = true;
}

void CareerGhostController::FadeIn() {
    ghostFadeInTimer += Time::Delta();
    const float share = std::min(ghostFadeInTimer / ghostFadeInTime, 1.f);
    look.SetOpacity(share * alpha);
    if (share < 1)
        return;
    ghostFadeIn = false;
    Get<GhostPlayer>()->EnableFade(true);
    if (const auto minimap = UIController::Instance()->object->InChildren<MinimapController>(Inactive::Include))
        minimap->AddGhostIndicator(*object);
}
