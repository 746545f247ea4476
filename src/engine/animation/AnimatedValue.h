#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

/// One property of one object that a clip's track writes, as up to four numbers.
class AnimatedValue {
public:
    /// Throws if the object has no such property.
    AnimatedValue(SceneObject& object, std::string_view property);

    Vec4 Read() const;
    void Write(Vec4 value) const;
    Vec4 Mix(Vec4 from, Vec4 to, float weight) const;
    bool operator==(const AnimatedValue&) const = default;

private:
    enum class Kind { Position, Rotation, Euler, Scale, Active, Numbers, Truth };

    void FindField(Component& owner, std::string_view fieldName);
    /// The component hears of a change through `OnFieldsRead`.
    void WriteField(Vec4 value) const;

    Kind kind = Kind::Position;
    Ref<Component> component;
    void* field = nullptr;
    std::size_t fieldSize = 0;
};
