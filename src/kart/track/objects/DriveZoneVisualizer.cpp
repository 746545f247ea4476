/*
 * While `visualize` is set, draws the red edges of a box from the object's position and local
 * scale, leaving out its rotation.
 */
#include "kart/track/objects/DriveZoneVisualizer.h"

#include "engine/describe/Description.h"
#include "engine/render/Debug.h"
#include "engine/scene/Transform.h"

void DriveZoneVisualizer::Describe(Description<DriveZoneVisualizer>& d) {
    d.Field("visualize", &DriveZoneVisualizer::visualize);
}

void DriveZoneVisualizer::OnDrawDebug() {
    if (visualize)
        Debug::Edges(Matrix::From(transform->Position(), {}, transform->LocalScale()), Color::red);
}
