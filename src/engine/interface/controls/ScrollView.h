#pragma once

#include "engine/base/Event.h"
#include "engine/interface/RectTransform.h"

/// Lets the player drag, fling or wheel `content` inside `viewport`, which is its parent and has a mask.
/// In content: {"content", "viewport", "horizontal", "vertical", "thumb", "scrolled"}.
class ScrollView : public UiComponent {
public:
    Ref<RectTransform> content;
    /// Its own rectangle unless given.
    Ref<RectTransform> viewport;
    bool horizontal = false;
    bool vertical = true;
    /// Its anchors show, inside its parent, which part of a vertical list is seen.
    Ref<RectTransform> thumb;
    Event<Vec2> scrolled;

    static void Describe(Description<ScrollView>& d);

    /// From 0 (the left, the end) to 1 (the right, the top).
    Vec2 Position() const;
    void SetPosition(Vec2 position);
    void SetQuietly(Vec2 position);
    void StopMoving() { velocity = {}; }
    virtual void TurnWheel(float notches);

    void OnLateFrame() override;
    void OnDisable() override;
    void OnPointerDown(const Pointer& pointer) override;
    void OnPointerBeginDrag(const Pointer& pointer) override;
    void OnPointerDrag(const Pointer& pointer) override;
    void OnPointerEndDrag(const Pointer& pointer) override;

protected:
    bool IsHeld() const { return grabbingPointer.has_value(); }
    /// Of the content, in units a second.
    Vec2 Velocity() const { return velocity; }
    RectTransform& View() const { return viewport ? *viewport : GetRect(); }

private:
    /// The anchored positions of the content at the positions 0 and 1.
    struct Travel {
        Vec2 atZero, atOne;

        Vec2 Nearest(Vec2 place) const { return Max(atOne, Min(atZero, place)); }
    };

    Travel GetTravel() const;
    void Jump(Vec2 position);
    void MoveContent(Vec2 place);
    void Coast(float seconds);
    void ShowThumb();
    void TellIfMoved();

    /// Of several fingers the content follows the one that took it last.
    std::optional<int> grabbingPointer;
    Vec2 grabbedPoint;
    Vec2 grabbedPlace;
    Vec2 lastPlace;
    Vec2 velocity;
    Vec2 toldPosition{0, 1};
};
