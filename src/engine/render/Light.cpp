#include "engine/render/Light.h"

#include "engine/describe/Description.h"
#include "engine/scene/Roster.h"
#include "engine/scene/Transform.h"

namespace {

/// What a sun of intensity 1 adds to the sky's light. Red gains most: the cool shade turns warm in the sun.
constexpr Color gain{0.47f, 0.41f, 0.25f};

} // namespace

void Light::Describe(Description<Light>& d) {
    d.Field("color", &Light::color);
    d.Field("intensity", &Light::intensity);
}

Sun Light::Current() {
    if (const Light* light = Roster<Light>::Newest())
        return {light->transform->Forward(), light->color * gain * light->intensity};
    return {Quat::FromEuler(48, 55, 0) * Vec3::forward, daylight * gain};
}

void Light::OnEnable() {
    Roster<Light>::Enter(this);
}

void Light::OnDisable() {
    Roster<Light>::Leave(this);
}
