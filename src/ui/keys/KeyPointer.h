#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/math/Vectors.h"

#include <optional>

class Control;
class RectTransform;

/// Arrow keys and pads walk through menus with it: it frames one control, and Enter presses that by a touch, so that
/// all that holds for fingers holds here, too. While nothing is framed, Enter presses the screen's main button.
class KeyPointer : public SingletonBehaviour<KeyPointer> {
public:
    static void Describe(Description<KeyPointer>& d);

    void OnFrame() override;
    void OnLateFrame() override;

    const Ref<Control>& Chosen() const { return chosen; }
    /// Frames the control that is to be pressed next, as soon as it can be and the player takes to keys or a pad, until
    /// another is chosen. An empty one ends that.
    static void Offer(const Ref<Control>& control);
    /// It lies free, as a finger would need it.
    static bool CanPress(const Control& control);
    /// The control that lies next in that direction, of those within reach. Without a `from` it is the one nearest to
    /// `place`, a pixel of the screen.
    static Ref<Control> NextTo(const Ref<Control>& from, Vec2 way, Vec2 place);

private:
    static Vec2 WantedWay();

    void Press(bool down);
    void Walk(Vec2 way);
    void ShowFrame() const;

    Ref<RectTransform> frame;
    Ref<Control> chosen, offered;
    /// Where the last one was: the next walk begins there.
    std::optional<Vec2> lastPlace;
    Vec2 lastWay;
    /// What is held began as steering, and chooses nothing until it has been let go.
    bool isSteering = false;
    float repeatIn = 0;
    bool isPressing = false;
};
