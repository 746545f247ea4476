#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vectors.h"

class SceneObject;

/// A touch for tests. Each call runs the frame in which it arrives.
class Finger {
public:
    explicit Finger(int id = 0) : id(id) {}

    /// The pixel in the middle of an interface object.
    static Vec2 On(const Ref<SceneObject>& object);

    Finger& Press(Vec2 pixel);
    Finger& Press(const Ref<SceneObject>& object) { return Press(On(object)); }
    Finger& MoveBy(Vec2 pixels);
    Finger& Hold(int frames);
    Finger& Lift();
    Finger& Tap(const Ref<SceneObject>& object) { return Press(object).Lift(); }

private:
    int id;
    Vec2 position;
};
