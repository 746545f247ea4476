/*
 * Hands the player's kart to a computer driver at each countdown.
 */
#include "race/ai/Autopilot.h"

#include "engine/assets/Assets.h"
#include "net/game/GameHelper.h"
#include "race/ai/KartAIController.h"
#include "race/core/RaceController.h"

Autopilot::Autopilot(std::string_view driver, Upgrades upgrades)
    : definition(Assets::Load<AIDef>(driver)), upgrades(upgrades) {
    RaceController::OnCountdownStart.Add(this, &Autopilot::TakeOver);
}

void Autopilot::TakeOver() {
    const Ref<SceneObject> kart = GameHelper::Instance()->GetPlayer()->Kart();
    if (!kart)
        return;
    const Ref<KartAIController> driver = kart->Get<KartAIController>();
    // Both this flag and the definition must be set before ActivateAI, which reads them when it
    // applies the skills.
    driver->keepsKartStats = upgrades == Upgrades::OfPlayer;
    driver->SetAIDef(definition);
    driver->ActivateAI(true);
}
