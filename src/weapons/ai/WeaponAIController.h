#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

#include <optional>

class KartAIController;
class LapCheck;
class WeaponController;
class WeaponDef;

/// Decides when a computer driver uses its weapon: after a wait that is drawn by chance, by a rule for each kind, and
/// the better the driver the more exactly. It presses the same button as a player.
class WeaponAIController : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

    void ManualLateUpdate();
    /// The driver has turned into a shortcut that needs a boost.
    void SetUseBoostAtShortcut();

private:
    enum class WeaponType { NO_WEAPON, BOMB, TNT, HORN, MINE, BOOST, EXP_BOOST, OTHER };

    static WeaponType TypeOfWeapon(const WeaponDef& weapon);

    void OnWeaponChanged(const Ref<WeaponDef>& weapon, int phase, int usesLeft);
    void PlanSecondPhase();
    void ResetTimer(float least, float most);
    /// From `easy` for the worst driver to `hard` for the best.
    float BySkill(float easy, float hard) const;
    int CountOthersWithin(Vec3 centre, float radius) const;

    void UseBomb();
    /// Seconds until a bomb that is thrown now meets a kart.
    std::optional<float> FindBombTarget() const;
    void UsePlaceableWeapon();
    void WatchTnt();
    void UseHorn();
    void UseBoost();

    Ref<WeaponController> slot;
    Ref<KartAIController> driver;
    Ref<LapCheck> lapCheck;

    Ref<WeaponDef> held;
    WeaponType currentWeapon = WeaponType::NO_WEAPON;
    /// The weapon's object is out, and waits for the next press.
    bool isSecondPhase = false;
    /// Seconds until the next decision.
    float weaponTime = 0;
    /// Seconds since it first looked for a victim of its horn or its placed TNT.
    std::optional<float> patienceTimer;
    std::optional<float> boostShortcutTimer;
    /// Seconds from the throw to the second press.
    float bombTime = 0;
    Vec3 tntPos;
};
