#pragma once

#include "engine/scene/Component.h"

/// Lets the transparent materials that the camera on its object draws know how far the opaque things are.
class EnableDepthTexture : public Component {
public:
    void OnStart() override;
};

/// A decoration that is only there if a special event runs when its scene opens.
class SpecialEventObject : public Component {
public:
    static void Describe(Description<SpecialEventObject>& d);

    void OnStart() override;

    /// Also for players who are still in their first cup.
    bool visibleDuringFtue = false;
    std::string specialEventId;
};
