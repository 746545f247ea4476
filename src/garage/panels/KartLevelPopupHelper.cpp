#include "garage/panels/KartLevelPopupHelper.h"

#include "backend/player/User.h"
#include "core/RichTextExtensions.h"
#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/math/Scalars.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "garage/panels/StatsViewController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/KartStatsDef.h"

void StatGains::Describe(Description<StatGains>& d) {
    d.Field("labels", &StatGains::labels);
}

void StatGains::Set(const std::string& kartID, int fromLevel, int toLevel) {
    const KartStatsDef& stats = *KartManager::Instance()->GetKartDef(kartID)->kartStats;
    const std::shared_ptr<User> me = User::Me();
    gains.assign(labels.size(), 0);
    if (const BackendCar* car = me->GetBackendCar(kartID))
        for (int stat = 0; stat < std::ssize(gains); ++stat)
            gains[stat] = stats.GetStatVisualDifference(static_cast<KartUpgradeType>(stat),
                                                        car->GetLevelScalar(fromLevel), car->GetLevelScalar(toLevel));
    ShowShare(1);
}

void StatGains::ShowShare(float share) const {
    for (std::size_t stat = 0; stat < gains.size(); ++stat)
        labels[stat]->SetText(share > 0 ? fmt::format("+{}", RoundToInt(share * static_cast<float>(gains[stat]))) : "");
}

void KartLevelPopupHelper::Describe(Description<KartLevelPopupHelper>& d) {
    d.Field("kartIcon", &KartLevelPopupHelper::kartIcon, Mark::Required);
    d.Field("kartLevel", &KartLevelPopupHelper::kartLevel, Mark::Required);
    d.Field("kartXP", &KartLevelPopupHelper::kartXP, Mark::Required);
    d.Field("xpBar", &KartLevelPopupHelper::xpBar, Mark::Required);
    d.Field("stats", &KartLevelPopupHelper::stats, Mark::Required);
    d.Field("gains", &KartLevelPopupHelper::gains, Mark::Required);
}

void KartLevelPopupHelper::SetData(const std::string& kartID, int previousLevel, int currentLevel, int prevXP,
                                   int prevRequiredXP) {
    using enum Tessaly::EasingType;
    constexpr float barTime = 1.5f, pulseTime = 0.2f, statsDelay = 2.5f, statsTime = 1;
    constexpr Vec3 pulse{0.5f, 0.5f, 0.5f};
    const std::shared_ptr<User> me = User::Me();
    const BackendCar* car = me->GetBackendCar(kartID);
    const int xp = car ? car->CurrentXP() : 0, requiredXP = car ? car->RequiredXP : 0;

    kartIcon->SetSprite(KartManager::Instance()->GetKartDef(kartID)->kartIcon);
    kartLevel->SetText(std::to_string(previousLevel));
    kartLevel->transform->SetLocalScale(Vec3::one);
    ShowXP(prevXP, prevRequiredXP);
    stats->UpdateData(kartID, previousLevel, true);
    gains->Set(kartID, previousLevel, currentLevel);

    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    const auto outOf = [this](int required) { return [this, required](int amount) { ShowXP(amount, required); }; };
    actions.RollNumber(prevXP, prevRequiredXP, outOf(prevRequiredXP), barTime)
        ->RollNumber(0, xp, outOf(requiredXP), barTime);
    actions.Delay(barTime)
        ->Func([this, currentLevel] { kartLevel->SetText(std::to_string(currentLevel)); })
        ->ScaleBy(kartLevel->object, pulse, pulseTime, SINE_IN_OUT)
        ->ScaleBy(kartLevel->object, -pulse, pulseTime, SINE_IN_OUT);
    actions.Delay(statsDelay)
        ->Func([this, kartID] { stats->UpdateData(kartID); })
        ->Func(object, {}, [this](const Ref<SceneObject>&, float done) { gains->ShowShare(1 - done); }, statsTime);
}

// A kart at its highest level needs no more.
void KartLevelPopupHelper::ShowXP(int amount, int required) const {
    using RichTextExtensions::GetCurrencyString;
    xpBar->SetFill(required > 0 ? static_cast<float>(amount) / static_cast<float>(required) : 1);
    kartXP->SetText(required > 0 ? GetCurrencyString(amount) + "/" + GetCurrencyString(required) : "");
}
