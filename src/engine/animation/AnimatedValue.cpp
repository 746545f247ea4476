/*
 * Ties a property name to a place in an object and moves its value in and out as a Vec4, so that
 * clips can blend unlike properties in one way. The constructor settles once what kind of value it
 * is and, for a component's field, its address and size. Read, Write and Mix then go by that kind
 * without looking up names again. Fields are written as raw memory, so the component is told when
 * its value has changed.
 */
#include "engine/animation/AnimatedValue.h"

#include "engine/math/Color.h"
#include "engine/scene/SceneObject.h"

#include <fmt/core.h>

#include <algorithm>
#include <bit>
#include <cstring>

namespace {

// The fourth number is 1, just as Clip::Track fills up a key of three numbers.
constexpr Vec4 Widened(Vec3 value) {
    return {value.x, value.y, value.z, 1};
}

/// 0 for a type that isn't made of floats alone.
std::size_t SizeOfNumbers(const std::type_info& type) {
    if (type == typeid(float))
        return sizeof(float);
    if (type == typeid(Vec2))
        return sizeof(Vec2);
    if (type == typeid(Vec3))
        return sizeof(Vec3);
    return type == typeid(Vec4) || type == typeid(Color) ? sizeof(Vec4) : 0;
}

// Goes up the chain of base types, so a property may name a base of the component's own type.
bool IsOfType(const Component& component, std::string_view typeName) {
    for (const TypeInfo* type = &component.Type(); type; type = type->base)
        if (type->name == typeName)
            return true;
    return false;
}

} // namespace

AnimatedValue::AnimatedValue(SceneObject& object, std::string_view property) : component(object.transform) {
    constexpr std::pair<std::string_view, Kind> ownKinds[] = {{"position", Kind::Position},
                                                              {"rotation", Kind::Rotation},
                                                              {"euler", Kind::Euler},
                                                              {"scale", Kind::Scale},
                                                              {"active", Kind::Active}};
    if (const auto* own = std::ranges::find(ownKinds, property, &std::pair<std::string_view, Kind>::first);
        own != std::end(ownKinds)) {
        kind = own->second;
        return;
    }
    // The first dot parts the type from the field. The first component that yields a usable field
    // wins; later ones of the same type are passed over.
    const std::size_t dot = property.find('.');
    for (Component* each : object.ComponentView())
        if (!field && IsOfType(*each, property.substr(0, dot)))
            FindField(*each, property.substr(dot + 1));
    if (!field)
        throw std::runtime_error(fmt::format("{} has no \"{}\" that a clip could move", object.Path(), property));
}

Vec4 AnimatedValue::Read() const {
    const Transform& transform = *component->transform;
    switch (kind) {
    case Kind::Position:
        return Widened(transform.LocalPosition());
    case Kind::Rotation:
        return std::bit_cast<Vec4>(transform.LocalRotation());
    case Kind::Euler:
        return Widened(transform.LocalEuler());
    case Kind::Scale:
        return Widened(transform.LocalScale());
    case Kind::Active:
        return {component->object->ActiveSelf() ? 1.0f : 0.0f};
    case Kind::Truth:
        return {*static_cast<const bool*>(field) ? 1.0f : 0.0f};
    case Kind::Numbers:
        break;
    }
    // A float fills just x; the numbers beyond fieldSize stay as a new Vec4 has them.
    Vec4 value;
    std::memcpy(static_cast<void*>(&value), field, fieldSize);
    return value;
}

void AnimatedValue::Write(Vec4 value) const {
    if (!component)
        return;
    Transform& transform = *component->transform;
    switch (kind) {
    case Kind::Position:
        return transform.SetLocalPosition(value.XYZ());
    case Kind::Rotation:
        return transform.SetLocalRotation(std::bit_cast<Quat>(value));
    case Kind::Euler:
        return transform.SetLocalEuler(value.XYZ());
    case Kind::Scale:
        return transform.SetLocalScale(value.XYZ());
    case Kind::Active:
        // Truth values turn over halfway: mixing 1 and 0 at weight 0.4 gives 0.6, which is still
        // on.
        return component->object->SetActive(value.x >= 0.5f);
    case Kind::Truth:
    case Kind::Numbers:
        return WriteField(value);
    }
}

Vec4 AnimatedValue::Mix(Vec4 from, Vec4 to, float weight) const {
    if (weight <= 0)
        return from;
    if (kind == Kind::Rotation)
        return std::bit_cast<Vec4>(Lerp(std::bit_cast<Quat>(from), std::bit_cast<Quat>(to), weight));
    return Lerp(from, to, weight);
}

void AnimatedValue::FindField(Component& owner, std::string_view fieldName) {
    // A field's address is worked out from the part of the object that declares it, so self starts
    // at the most derived object and toBase shifts it with each step up. The component's own type
    // comes first, so its field hides one of the same name in a base.
    void* self = dynamic_cast<void*>(&owner);
    for (const TypeInfo* type = &owner.Type(); type; type = type->base) {
        const auto found = std::ranges::find(type->fields, fieldName, &FieldInfo::name);
        if (found != type->fields.end()) {
            fieldSize = SizeOfNumbers(*found->value->type);
            kind = fieldSize > 0 ? Kind::Numbers : Kind::Truth;
            // A field of another type leaves `field` null, so the constructor tries the next
            // component and throws in the end if none fits.
            if (fieldSize > 0 || *found->value->type == typeid(bool))
                field = found->In(self);
            component = &owner;
            return;
        }
        if (type->base)
            self = type->toBase(self);
    }
}

void AnimatedValue::WriteField(Vec4 value) const {
    // What is read back is compared, not the value passed in: writing 0.7 over a bool that is true
    // changes nothing and stays silent.
    const Vec4 before = Read();
    if (kind == Kind::Truth)
        *static_cast<bool*>(field) = value.x >= 0.5f;
    else
        std::memcpy(field, &value, fieldSize);
    if (Read() != before)
        component->OnFieldsRead();
}
