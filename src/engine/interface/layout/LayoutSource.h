#pragma once

enum class Axis { Horizontal, Vertical };

/// For `Vec2::operator[]`.
constexpr int IndexOf(Axis axis) {
    return static_cast<int>(axis);
}

/// What something asks for along one axis. `flexible` is its share of the room that is left over.
struct LayoutSize {
    float least = 0;
    float preferred = 0;
    float flexible = 0;
};

/// A component that has a say in its object's size. For each value the source with the highest priority counts, among
/// equals the largest; a negative value is no opinion.
class LayoutSource {
public:
    /// Heights are asked for after the widths have been given.
    virtual LayoutSize Measure(Axis axis) = 0;
    virtual int LayoutPriority() const { return 0; }

protected:
    ~LayoutSource() = default;
};
