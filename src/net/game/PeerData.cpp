/*
 * Reads numbers from untrusted JSON with a fallback, and applies deltas to it.
 */
#include "net/game/PeerData.h"

#include "engine/documents/Delta.h"
#include "engine/math/Scalars.h"

double NumberOr(const Json& data, std::string_view key, double otherwise) {
    const Json& member = data[key];
    // Tested as a float, so that a number only a double can hold also gives the fallback.
    return member.IsNumber() && std::isfinite(member.As<float>()) ? member.AsDouble() : otherwise;
}

int IntOr(const Json& data, std::string_view key, int otherwise) {
    const double number = NumberOr(data, key, otherwise);
    // The range is checked before rounding, as the result must fit an int.
    return std::abs(number) <= std::numeric_limits<int>::max() ? RoundToInt(number) : otherwise;
}

Json PatchObject(const Json& data, const Json& delta) {
    Json patched = Patch(data, delta);
    if (!patched.IsObject())
        patched.ThrowExpected("an object");
    return patched;
}
