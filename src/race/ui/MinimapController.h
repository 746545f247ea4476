#pragma once

#include "engine/math/Quat.h"
#include "engine/scene/Component.h"

#include <cstdint>
#include <optional>
#include <vector>

class Image;
class MinimapImage;
class RectTransform;
class Sprite;
class VanityAction;

/// The map of the track with all karts on it. It keeps the player's kart in its middle and the camera's view upwards.
class MinimapController : public Component {
public:
    static void Describe(Description<MinimapController>& d);

    void OnStart() override;
    void OnLateFrame() override;

    /// Their icons go when they do.
    void AddGhostIndicator(const SceneObject& ghost);
    void AddWeaponIcon(const SceneObject& weapon);

    /// The player's kart. Nothing happens without it.
    Ref<Transform> target;

    /// It moves and turns, with the band and the icons on it.
    Ref<RectTransform> minimapRoot;
    float angleOffset = 0;
    Ref<Sprite> playerSprite, enemySprite, tntSprite, finishLineSprite;

private:
    struct Look {
        Ref<Sprite> sprite;
        Vec2 size;
    };

    struct MinimapIndicator {
        Ref<Image> image;
        Ref<Transform> target;
        /// What it goes back to after an emote, and when.
        Look look;
        std::optional<double> emoteEnd{};
        /// Of the room member whose kart it is.
        std::optional<std::uint32_t> playerID{};
    };

    static void Wear(Image& icon, const Look& look);

    void BuildIcons();
    void Mirror();
    void AddStartLine();
    Ref<Image> AddIcon(const Look& look);
    MinimapIndicator& AddIndicator(const SceneObject& followed, const Look& look);
    void UpdateIcons(Quat upright);
    void OnVanityAction(const Ref<VanityAction>& action, std::uint32_t playerID);

    Ref<MinimapImage> minimapImage;
    Ref<Transform> cameraTransform;
    std::vector<MinimapIndicator> indicators;
    bool init = false;
};
