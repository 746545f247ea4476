#include "race/ai/Autopilot.h"

#include "engine/assets/Assets.h"
#include "net/game/GameHelper.h"
#include "race/ai/KartAIController.h"
#include "race/core/RaceController.h"

Autopilot::Autopilot(std::string_view driver) : definition(Assets::Load<AIDef>(driver)) {
    RaceController::OnCountdownStart.Add(this, &Autopilot::TakeOver);
}

void Autopilot::TakeOver() {
    const Ref<SceneObject> kart = GameHelper::Instance()->GetPlayer()->Kart();
    if (!kart)
        return;
    const Ref<KartAIController> driver = kart->Get<KartAIController>();
    driver->SetAIDef(definition);
    driver->ActivateAI(true);
}
