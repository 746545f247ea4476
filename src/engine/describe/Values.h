#pragma once

#include "engine/base/Bytes.h"
#include "engine/documents/Json.h"

struct Box;
struct Color;
struct Color32;
struct Curve;
struct DateTime;
struct Gradient;
struct Layer;
struct LayerMask;
struct Quat;
struct Rect;
struct Tag;
struct Vec2;
struct Vec3;
struct Vec4;
class Decimal;

// The JSON forms of the engine's plain values. Any type with such a pair of functions can be a described field.
// clang-format off
void FromJson(const Json& json, Vec2& value);       Json ToJson(const Vec2& value);
void FromJson(const Json& json, Vec3& value);       Json ToJson(const Vec3& value);
void FromJson(const Json& json, Vec4& value);       Json ToJson(const Vec4& value);
// Three Euler angles, or x, y, z and w.
void FromJson(const Json& json, Quat& value);       Json ToJson(const Quat& value);
void FromJson(const Json& json, Color& value);      Json ToJson(const Color& value);
void FromJson(const Json& json, Color32& value);    Json ToJson(const Color32& value);
void FromJson(const Json& json, Rect& value);       Json ToJson(const Rect& value);
void FromJson(const Json& json, Box& value);        Json ToJson(const Box& value);
void FromJson(const Json& json, Curve& value);      Json ToJson(const Curve& value);
void FromJson(const Json& json, Gradient& value);   Json ToJson(const Gradient& value);
void FromJson(const Json& json, Decimal& value);    Json ToJson(const Decimal& value);
void FromJson(const Json& json, DateTime& value);   Json ToJson(const DateTime& value);
void FromJson(const Json& json, Layer& value);      Json ToJson(const Layer& value);
void FromJson(const Json& json, LayerMask& value);  Json ToJson(const LayerMask& value);
void FromJson(const Json& json, Tag& value);        Json ToJson(const Tag& value);
// clang-format on

/// Bytes are written as Base64; a list of numbers is read, too.
Bytes BytesFromJson(const Json& json);
Json BytesToJson(const Bytes& bytes);
