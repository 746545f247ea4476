#include "engine/describe/Values.h"

#include "engine/assets/Theme.h"
#include "engine/documents/Codes.h"
#include "engine/math/Decimal.h"
#include "engine/math/Math.h"
#include "engine/scene/ProjectSettings.h"
#include "engine/time/DateTime.h"

#include <algorithm>
#include <array>

namespace {

template<std::size_t N>
std::array<float, N> ReadFloats(const Json& json) {
    if (!json.IsList() || json.Size() != N)
        json.ThrowExpected("a list of " + std::to_string(N) + " numbers");
    std::array<float, N> numbers;
    std::ranges::transform(json.Items(), numbers.begin(), &Json::As<float>);
    return numbers;
}

template<class V>
V Unwrap(const std::optional<V>& parsed, const Json& json, std::string_view expected) {
    if (!parsed)
        json.ThrowExpected(expected);
    return *parsed;
}

template<class Key>
void ExpectRising(const std::vector<Key>& keys, const Json& json) {
    if (!std::ranges::is_sorted(keys, {}, &Key::x))
        json.ThrowExpected("keys in rising order");
}

std::optional<float> ReadSlope(const Json& json) {
    return json.IsNull() ? std::nullopt : std::optional(json.As<float>());
}

Json WriteSlope(std::optional<float> slope) {
    return slope ? Json(*slope) : Json();
}

} // namespace

void FromJson(const Json& json, Vec2& value) {
    const auto [x, y] = ReadFloats<2>(json);
    value = {x, y};
}

Json ToJson(const Vec2& value) {
    return Json::List({value.x, value.y});
}

void FromJson(const Json& json, Vec3& value) {
    const auto [x, y, z] = ReadFloats<3>(json);
    value = {x, y, z};
}

Json ToJson(const Vec3& value) {
    return Json::List({value.x, value.y, value.z});
}

void FromJson(const Json& json, Vec4& value) {
    const auto [x, y, z, w] = ReadFloats<4>(json);
    value = {x, y, z, w};
}

Json ToJson(const Vec4& value) {
    return Json::List({value.x, value.y, value.z, value.w});
}

void FromJson(const Json& json, Quat& value) {
    if (json.Size() == 4) {
        const auto [x, y, z, w] = ReadFloats<4>(json);
        value = {x, y, z, w};
    } else {
        const auto [x, y, z] = ReadFloats<3>(json);
        value = Quat::FromEuler(x, y, z);
    }
}

Json ToJson(const Quat& value) {
    return Json::List({value.x, value.y, value.z, value.w});
}

void FromJson(const Json& json, Color& value) {
    if (json.IsText()) {
        value = Unwrap(Theme::ParseColor(json.AsText()), json, "a colour");
    } else if (json.Size() == 3) {
        const auto [r, g, b] = ReadFloats<3>(json);
        value = {r, g, b, 1};
    } else {
        const auto [r, g, b, a] = ReadFloats<4>(json);
        value = {r, g, b, a};
    }
}

Json ToJson(const Color& value) {
    return Json::List({value.r, value.g, value.b, value.a});
}

void FromJson(const Json& json, Color32& value) {
    Color color;
    FromJson(json, color);
    value = color;
}

Json ToJson(const Color32& value) {
    return "#" + Color(value).Hex();
}

void FromJson(const Json& json, Rect& value) {
    const auto [x, y, width, height] = ReadFloats<4>(json);
    value = {x, y, width, height};
}

Json ToJson(const Rect& value) {
    return Json::List({value.x, value.y, value.width, value.height});
}

void FromJson(const Json& json, Box& value) {
    Vec3 centre, size;
    if (json.Has("centre"))
        FromJson(json["centre"], centre);
    FromJson(json["size"], size);
    value = Box::Around(centre, size);
}

Json ToJson(const Box& value) {
    return Json::Object({{"centre", ToJson(value.Centre())}, {"size", ToJson(value.Size())}});
}

void FromJson(const Json& json, Curve& value) {
    Curve curve;
    for (const Json& key : json.Items()) {
        const std::vector<Json>& parts = key.Items();
        if (parts.size() == 2)
            curve.keys.push_back({parts[0].As<float>(), parts[1].As<float>()});
        else if (parts.size() == 4)
            curve.keys.push_back(
                {parts[0].As<float>(), parts[1].As<float>(), ReadSlope(parts[2]), ReadSlope(parts[3])});
        else
            key.ThrowExpected("a key of two or four numbers");
    }
    ExpectRising(curve.keys, json);
    value = std::move(curve);
}

Json ToJson(const Curve& value) {
    Json json = Json::List();
    for (const Curve::Key& key : value.keys)
        json.Append(key.slopeIn || key.slopeOut
                        ? Json::List({key.x, key.y, WriteSlope(key.slopeIn), WriteSlope(key.slopeOut)})
                        : Json::List({key.x, key.y}));
    return json;
}

void FromJson(const Json& json, Gradient& value) {
    Gradient gradient;
    for (const Json& key : json.Items()) {
        if (key.Items().size() != 2)
            key.ThrowExpected("a number and a colour");
        gradient.keys.push_back({key.Items()[0].As<float>(), {}});
        FromJson(key.Items()[1], gradient.keys.back().color);
    }
    ExpectRising(gradient.keys, json);
    value = std::move(gradient);
}

Json ToJson(const Gradient& value) {
    Json json = Json::List();
    for (const Gradient::Key& key : value.keys)
        json.Append(Json::List({key.x, ToJson(key.color)}));
    return json;
}

void FromJson(const Json& json, Decimal& value) {
    value = Unwrap(json.IsText() ? Decimal::Parse(json.AsText()) : Decimal::FromDouble(json.AsDouble()), json,
                   "a decimal number");
}

Json ToJson(const Decimal& value) {
    return value.ToDouble();
}

void FromJson(const Json& json, DateTime& value) {
    value = Unwrap(DateTime::Parse(json.AsText()), json, "a date");
}

Json ToJson(const DateTime& value) {
    return value.Iso();
}

void FromJson(const Json& json, Layer& value) {
    value = Layer::Named(json.AsText());
}

Json ToJson(const Layer& value) {
    return value.Name();
}

void FromJson(const Json& json, LayerMask& value) {
    if (json == Json("all")) {
        value = LayerMask::all;
        return;
    }
    LayerMask mask;
    for (const Json& name : json.Items())
        mask = mask | Layer::Named(name.AsText());
    value = mask;
}

Json ToJson(const LayerMask& value) {
    if (value == LayerMask::all)
        return "all";
    Json names = Json::List();
    for (const std::string& name : ProjectSettings::Current().layers)
        if (value.Has(Layer::Named(name)))
            names.Append(name);
    return names;
}

void FromJson(const Json& json, Tag& value) {
    value = Tag::Named(json.AsText());
}

Json ToJson(const Tag& value) {
    return value.Name();
}

Bytes BytesFromJson(const Json& json) {
    if (json.IsText())
        return Unwrap(Codes::FromBase64(json.AsText()), json, "Base64");
    Bytes bytes;
    if (!json.IsNull())
        for (const Json& number : json.Items())
            bytes.push_back(number.As<std::uint8_t>());
    return bytes;
}

Json BytesToJson(const Bytes& bytes) {
    return Codes::ToBase64(bytes);
}
