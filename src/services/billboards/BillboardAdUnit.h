#pragma once

#include "engine/scene/Component.h"

#include <string>

class Renderer;
class Texture;

/// The face of a board that the billboard service fills. It is drawn from its first picture on.
class BillboardAdUnit : public Component {
public:
    static void Describe(Description<BillboardAdUnit>& d);

    void OnEnable() override;
    void OnDisable() override;

    /// Its name at the service.
    std::string adUnit;
    Ref<Renderer> face;

private:
    void OnReceived(const std::string& filledUnit, const Ref<Texture>& picture);
};
