#pragma once

#include "engine/math/Vectors.h"

#include <optional>
#include <string>
#include <vector>

template<class T>
class Description;

/// A vector in hundredths, which reads back the same on every device.
struct TwoDecimalIntVector3 {
    static void Describe(Description<TwoDecimalIntVector3>& d);

    TwoDecimalIntVector3() = default;
    explicit TwoDecimalIntVector3(Vec3 vector);

    Vec3 ToVector3() const;
    bool operator==(const TwoDecimalIntVector3&) const = default;

    int x = 0, y = 0, z = 0;
};

/// A picture that a player has put on a kart, as the projector that throws it there.
struct Decal {
    /// The cosmetic that takes a decal off.
    static constexpr const char* none = "DECAL_NO_DECAL";

    static void Describe(Description<Decal>& d);

    std::optional<std::string> DecalId;
    /// In the space of the kart's decal root; the rotation in degrees.
    TwoDecimalIntVector3 Position, Rotation;
    /// Half of the picture's width and height, and of the projector's depth.
    TwoDecimalIntVector3 Scale;
    /// It shows on the kart's other side, too.
    bool Mirrored = false;
};

/// One kart's decals as they travel in its record.
struct DecalSaveWrapper {
    static void Describe(Description<DecalSaveWrapper>& d);

    std::vector<Decal> decals;
};

struct KartDecalSave : DecalSaveWrapper {
    static void Describe(Description<KartDecalSave>& d);

    std::string KartId;
};

/// All karts' decals as they are stored on this device.
struct KartDecalSaveWrapper {
    static void Describe(Description<KartDecalSaveWrapper>& d);

    std::vector<KartDecalSave> saves;
};
