#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <string>

class StatsViewController;
class Text;

/// The screen that presents a kart which the player has just won.
class KartUnlockMenuController : public Component {
public:
    /// Its id. While there is one, every change of the menu leads on to "KART_UNLOCKED".
    static inline std::string unlockedKart;
    /// The moment of the reveal, with the kart's id.
    static inline Event<std::string> OnKartUnlocked;

    static void Describe(Description<KartUnlockMenuController>& d);

    void OnEnable() override;
    void OnDisable() override;

private:
    void SpawnKart(const std::string& kartID);
    Routine Reveal(std::string kartID);
    void OnContinue();

    Ref<Text> kartName, description;
    Ref<StatsViewController> stats;
    /// A template, with a particle system on its top.
    Ref<SceneObject> revealParticles;
};
