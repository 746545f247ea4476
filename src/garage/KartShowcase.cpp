#include "garage/KartShowcase.h"

#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "presentation/characters/CharacterDef.h"

void KartShowcase::Describe(Description<KartShowcase>& d) {
    d.Field("degreesPerSecond", &KartShowcase::degreesPerSecond);
}

void KartShowcase::OnFrame() {
    transform->Turn({0, degreesPerSecond * Time::Delta(), 0});
}

void KartShowcase::ShowSelectedKart() {
    if (shown)
        shown->Destroy();
    KartManager& karts = *KartManager::Instance();
    shown = karts.GetVisualKartInstance(karts.SelectedKartIndex());
    shown->SetParent(object, Keep::Local);

    const std::shared_ptr<User> me = User::Me();
    KartDef& kart = *shown->InChildren<KartDef>();
    kart.UseSkin(PlayerDataHelper::LoadKartSkin(me->UserData.Find("KART")));
    kart.SeatDriver(PlayerDataHelper::LoadCharacter(me->UserData.Find("CHARACTER")));

    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    actions.MoveTo(shown, Vec3::up * 0.7f, Vec3::zero, 0.45f, Tessaly::EasingType::BOUNCE_OUT);
}
