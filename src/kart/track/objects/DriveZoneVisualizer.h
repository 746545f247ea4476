#pragma once

#include "engine/scene/Component.h"

/// An aid for whoever builds a track: outlines the drive zone, whose scale is half its size, among the debug lines.
class DriveZoneVisualizer : public Component {
public:
    static void Describe(Description<DriveZoneVisualizer>& d);

    void OnDrawDebug() override;

    bool visualize = false;
};
