#pragma once

#include "engine/math/Curve.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

#include <cstdint>
#include <optional>
#include <string_view>

class Camera;
class CanvasGroup;
class EmoteBubble;
class Image;
class Text;
class User;
class VanityAction;

/// The name that floats over another player's kart. It follows its target, faces the camera, and goes with the target.
/// The name gives way to that player's emotes.
class PlayerNameController : public Component {
public:
    static void Describe(Description<PlayerNameController>& d);

    void OnStart() override;
    void OnLateFrame() override;
    void OnDestroy() override;

    /// Without a camera it faces the main one. With a user the name gets their colours, unless it is a boss's.
    void Set(const Ref<Transform>& newTarget, std::string_view name, std::uint32_t playerID, bool isBoss,
             std::optional<Layer> layer = {}, const Ref<Camera>& viewer = {}, const User* user = nullptr);

    /// Both by the distance from the camera: a tag must neither hide the road nor become too small to read.
    Curve opacity, growth;
    Vec3 offset;
    float padding = 0;
    Ref<CanvasGroup> group;
    Ref<Image> background;
    Ref<Text> nameText;
    Color bossColor;
    Ref<EmoteBubble> emoteBubble;

private:
    void OnVanityActionReceived(const Ref<VanityAction>& action, std::uint32_t shownBy);
    void HideEmoji();

    std::uint32_t ownerID = 0;
    Ref<Transform> target;
    Ref<Camera> camera;
    Vec3 originalScale;
};
