/*
 * Answers which light and haze apply now: enabled atmospheres enter a roster and leave it when
 * disabled, and lookups read the newest entry, or a default `Air` when the roster is empty.
 */
#include "engine/render/Atmosphere.h"

#include "engine/describe/Description.h"
#include "engine/scene/Roster.h"

void Atmosphere::Describe(Description<Atmosphere>& d) {
    d.Field("skyLight", &Atmosphere::skyLight);
    d.Field("groundLight", &Atmosphere::groundLight);
    d.Field("hazeColor", &Atmosphere::hazeColor);
    d.Field("hazeStart", &Atmosphere::hazeStart);
    d.Field("hazeEnd", &Atmosphere::hazeEnd);
    d.Field("sky", &Atmosphere::sky);
    d.Field("lightMaps", &Atmosphere::lightMaps);
}

const Air& Atmosphere::Current() {
    static const Air sunnyDay;
    const Atmosphere* newest = Roster<Atmosphere>::Newest();
    return newest ? *newest : sunnyDay;
}

const Texture* Atmosphere::LightMap(int index) {
    // A later match replaces an earlier one, even with an empty reference. A negative index, or
    // one past every list, leaves null.
    const Texture* newest = nullptr;
    for (const Atmosphere* atmosphere : Roster<Atmosphere>::All())
        if (index >= 0 && index < std::ssize(atmosphere->lightMaps))
            newest = atmosphere->lightMaps[index].Get();
    return newest;
}

void Atmosphere::OnEnable() {
    Roster<Atmosphere>::Enter(this);
}

void Atmosphere::OnDisable() {
    Roster<Atmosphere>::Leave(this);
}
