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
class Image;
class Text;

/// The name that floats over another player's kart. It follows its target, faces the camera, and goes with the target.
class PlayerNameController : public Component {
public:
    static void Describe(Description<PlayerNameController>& d);

    void OnStart() override;
    void OnLateFrame() override;

    /// Without a camera it faces the main one.
    void Set(const Ref<Transform>& newTarget, std::string_view name, std::uint32_t playerID, bool isBoss,
             std::optional<Layer> layer = {}, const Ref<Camera>& viewer = {});

    /// Both by the distance from the camera: a tag must neither hide the road nor become too small to read.
    Curve opacity, growth;
    Vec3 offset;
    float padding = 0;
    Ref<CanvasGroup> group;
    Ref<Image> background;
    Ref<Text> nameText;
    Color bossColor;

private:
    Ref<Transform> target;
    Ref<Camera> camera;
    Vec3 originalScale;
};
