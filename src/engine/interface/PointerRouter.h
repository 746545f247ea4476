#pragma once

#include "engine/input/Input.h"
#include "engine/scene/SceneObject.h"

class Control;

/// Turns the frame's touches into the pointer callbacks of interface objects.
class PointerRouter {
public:
    void SendEvents();

private:
    /// One touch from its beginning to its end, or the mouse between its presses.
    struct Gesture {
        Pointer pointer;
        Vec2 start;
        // The objects that are owed an up, a click, drags and an exit.
        Ref<SceneObject> pressed, clicked, dragged, entered;
        bool dragging = false;
    };

    void Follow(const Touch& touch);
    void Press(Gesture& gesture, const Ref<SceneObject>& hit);
    void Drag(Gesture& gesture);
    void Release(Gesture& gesture, const Ref<SceneObject>& hit);
    void PointAt(Gesture& gesture, const Ref<SceneObject>& hit);
    void FollowMouse();

    std::vector<Gesture> gestures;
    Gesture mouse;
    Ref<Control> hovered;
};
