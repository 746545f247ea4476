#pragma once

#include "engine/scene/Component.h"

class Camera;
class Texture;

/// A board of the second billboard service, which finds and fills it by itself.
class AltBillboardAdController : public Component {
public:
    static void Describe(Description<AltBillboardAdController>& d);

    void OnFieldsRead() override;
    void OnEnable() override;
    void OnDisable() override;

    /// Shows until the service has something better.
    Ref<Texture> fallBackAdTexture;
    /// The one that the player sees the track with. Empty: the scene's own.
    Ref<Camera> GameCamera;

private:
    void TurnIfMirrored();
};
