#pragma once

#include "engine/base/Event.h"
#include "engine/base/Ref.h"

#include <string>

class Camera;
class Texture;

/// Fills the boards beside a track with pictures. Each board has an ad unit, which the game asks for.
class BillboardService {
public:
    /// Tells an ad unit and what its board shows from now on.
    Event<std::string, Ref<Texture>> received;

    virtual ~BillboardService() = default;

    virtual void SetDataProcessingConsent(bool isGiven) = 0;
    virtual void SetUser(const std::string& userId) = 0;
    virtual void RequestAds(const std::string& adUnit) = 0;
    virtual void SendGameplayStart() = 0;
    virtual void SendGameplayEnd() = 0;
    /// Of the camera through which the player sees the boards.
    virtual void SetMainCameraName(const std::string& name) = 0;
};

/// Fills its own boards by itself, wherever its camera looks.
class AltBillboardService {
public:
    virtual ~AltBillboardService() = default;

    /// With `restrictsUserData`, it learns nothing about the player.
    virtual void Start(bool restrictsUserData) = 0;
    virtual void SetMainCamera(const Ref<Camera>& camera) = 0;
};
