/*
 * Converts decal vectors to whole hundredths and back, and describes the records in which decals
 * are saved: a list of karts, each with its ID and its decals.
 */
#include "presentation/decals/Decal.h"

#include "engine/describe/Description.h"
#include "engine/math/Math.h"

namespace {

/// Stored decals were rounded after these three steps, which isn't always the same as after the first.
int ToHundredths(float value) {
    return RoundToInt(value * 100 * 100 / 100);
}

} // namespace

// 1.234 is kept as 123 and comes back from ToVector3 as 1.23, so anything finer than a hundredth
// is lost.
TwoDecimalIntVector3::TwoDecimalIntVector3(Vec3 vector)
    : x(ToHundredths(vector.x)), y(ToHundredths(vector.y)), z(ToHundredths(vector.z)) {}

Vec3 TwoDecimalIntVector3::ToVector3() const {
    // Made floats before the division, which would otherwise drop the hundredths.
    return Vec3{static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)} / 100;
}

void TwoDecimalIntVector3::Describe(Description<TwoDecimalIntVector3>& d) {
    d.Field("x", &TwoDecimalIntVector3::x);
    d.Field("y", &TwoDecimalIntVector3::y);
    d.Field("z", &TwoDecimalIntVector3::z);
}

void Decal::Describe(Description<Decal>& d) {
    d.Field("DecalId", &Decal::DecalId, Mark::EmptyTextIfUnset);
    d.Field("Position", &Decal::Position);
    d.Field("Rotation", &Decal::Rotation);
    d.Field("Scale", &Decal::Scale);
    d.Field("Mirrored", &Decal::Mirrored);
}

void DecalSaveWrapper::Describe(Description<DecalSaveWrapper>& d) {
    d.Field("decals", &DecalSaveWrapper::decals);
}

// The base puts `decals` beside `KartId` in the same record.
void KartDecalSave::Describe(Description<KartDecalSave>& d) {
    d.Base<DecalSaveWrapper>();
    d.Field("KartId", &KartDecalSave::KartId);
}

void KartDecalSaveWrapper::Describe(Description<KartDecalSaveWrapper>& d) {
    d.Field("saves", &KartDecalSaveWrapper::saves);
}
