#pragma once

#include "engine/math/Vectors.h"
#include "ui/menu/MenuDisplay.h"

#include <map>

/// The stage behind the menu, on which the player's kart and driver face the camera. A drag turns them for a while.
class KartShowcase : public MenuDisplay {
public:
    static void Describe(Description<KartShowcase>& d);

    void OnFrame() override;
    void Open(const std::string& menuState) override;
    void Close() override;
    /// Drops the kart onto the stage, unless it stands there as it is now.
    void ShowSelectedKart();
    void Turn(Vec2 drag);

private:
    /// All that is seen, and in it what turns.
    Ref<SceneObject> stage, turntable;
    Ref<SceneObject> camera;
    /// Where the camera stands for a screen. For those that aren't listed it stands at "".
    std::map<std::string, Vec3> views;
    /// In degrees.
    float restHeading = 0;

    Ref<SceneObject> shown;
    std::string shownLooks;
    float draggedHeading = 0;
    double draggedAt = 0;
};
