#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Image;
class LapCheck;
class Sprite;
class Text;

/// A developer's panel with a button for each weapon, which gives it to the player, and one that draws as a box does.
/// Weapons that a box couldn't give at the player's place in the race are greyed.
class DebugWeaponMenu : public Component {
public:
    static void Describe(Description<DebugWeaponMenu>& d);

    void OnStart() override;
    void OnFrame() override;

    /// A button with an image, and a text as its first child.
    Ref<SceneObject> menuItem;
    Ref<Text> distanceText;
    Ref<Sprite> randomSprite;
    Color disabledColor;

private:
    Ref<Image> AddButton(const std::string& name, const Ref<Sprite>& icon, const std::string& label,
                         Function<void()> click);
    void GiveRandomWeapon() const;

    Ref<LapCheck> kart;
    std::vector<Ref<Image>> buttons;
};
