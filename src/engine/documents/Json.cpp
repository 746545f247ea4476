/*
 * Holds a JSON value in a variant and gives checked access to it. The typed getters test the kind
 * first and report a mismatch through ThrowExpected, while Find, operator[], Remove and Size take
 * any kind and answer with nothing, null, false or 0. Set and Append turn null into an object or a
 * list, so a document can be built up from an empty Json. Objects are plain vectors of members,
 * which keeps their order but makes each lookup a search from the front.
 */
#include "engine/documents/Json.h"

#include <fmt/core.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

/// The double with the digits that the float is written with.
double Widen(float number) {
    char digits[32];
    // from_chars leaves its target alone when it fails, so the plain conversion is the fallback.
    double widened = number;
    // to_chars writes the shortest digits that identify the float. 0.1f gives "0.1" and so the
    // double 0.1, where a cast would give 0.10000000149011612.
    std::from_chars(digits, std::to_chars(std::begin(digits), std::end(digits), number).ptr, widened);
    return widened;
}

} // namespace

// The variant's first alternative is the empty one, so a new Json is null. GetKind casts the
// variant's index, so Kind and the alternatives must stay in the same order.
Json::Json() = default;
Json::Json(std::nullptr_t) {}
// The header's templates lead here and to the next one. As they accept only a real bool or
// integer, a pointer can't silently become a truth value.
Json::Json(std::in_place_t, bool truth) : value(truth) {}
Json::Json(std::in_place_t, std::int64_t whole) : value(whole) {}
Json::Json(double fraction) : value(fraction) {}
Json::Json(float fraction) : value(Widen(fraction)) {}
Json::Json(std::string text) : value(std::move(text)) {}
Json::Json(std::string_view text) : value(std::string(text)) {}
// The text must not be a null pointer; a literal nullptr picks the constructor for null instead.
Json::Json(const char* text) : value(std::string(text)) {}
Json::Json(const Json& other) = default;
Json::Json(Json&& other) noexcept = default;
Json::~Json() = default;

// By value, so that a document can be replaced by a part of itself.
Json& Json::operator=(Json other) noexcept {
    value = std::move(other.value);
    return *this;
}

Json Json::List() {
    return List({});
}

Json Json::List(std::vector<Json> items) {
    Json list;
    list.value = std::move(items);
    return list;
}

Json Json::Object() {
    Json object;
    object.value = std::vector<JsonMember>();
    return object;
}

Json Json::Object(std::initializer_list<JsonMember> members) {
    Json object = Object();
    // Set makes names unique: of two members with the same name the later value counts, at the
    // place of the first.
    for (const JsonMember& member : members)
        object.Set(member.name, member.value);
    return object;
}

void Json::ThrowExpected(std::string_view what) const {
    constexpr std::size_t longestShown = 40;
    // Lists and objects are only named, other values are quoted up to 40 bytes, which keeps the
    // message short.
    const std::string found = IsList() ? "a list" : IsObject() ? "an object" : Text().substr(0, longestShown);
    throw JsonError(fmt::format("expected {}, found {}", what, found));
}

bool Json::AsBool() const {
    if (!IsBool())
        ThrowExpected("true or false");
    return std::get<bool>(value);
}

std::int64_t Json::AsWhole() const {
    // Returned directly, because a double holds whole numbers exactly only up to 2^53.
    if (GetKind() == Kind::Whole)
        return std::get<std::int64_t>(value);
    const double rounded = std::nearbyint(AsDouble());
    // Written as a negation so that NaN, which fails every comparison, is refused as well. The
    // bound is strict because 2^63 no longer fits.
    if (!(std::abs(rounded) < 0x1p63))
        ThrowExpected("a number in range");
    return static_cast<std::int64_t>(rounded);
}

double Json::AsDouble() const {
    if (!IsNumber())
        ThrowExpected("a number");
    return GetKind() == Kind::Whole ? static_cast<double>(std::get<std::int64_t>(value)) : std::get<double>(value);
}

const std::string& Json::AsText() const {
    if (!IsText())
        ThrowExpected("a text");
    return std::get<std::string>(value);
}

std::vector<Json>& Json::Items() {
    if (!IsList())
        ThrowExpected("a list");
    return std::get<std::vector<Json>>(value);
}

const std::vector<Json>& Json::Items() const {
    return const_cast<Json*>(this)->Items();
}

std::span<JsonMember> Json::Members() {
    if (!IsObject())
        ThrowExpected("an object");
    // The span looks into the object's own vector, so adding or removing a member makes it
    // invalid.
    return std::get<std::vector<JsonMember>>(value);
}

std::span<const JsonMember> Json::Members() const {
    return const_cast<Json*>(this)->Members();
}

Json* Json::Find(std::string_view name) {
    if (IsObject())
        for (JsonMember& member : Members())
            if (member.name == name)
                return &member.value;
    return nullptr;
}

const Json* Json::Find(std::string_view name) const {
    return const_cast<Json*>(this)->Find(name);
}

const Json& Json::operator[](std::string_view name) const {
    // One shared null stands for all missing members, also when this is no object, so lookups can
    // be chained without a check at each step.
    static const Json missing;
    const Json* member = Find(name);
    return member ? *member : missing;
}

Json& Json::Set(std::string_view name, Json member) {
    if (IsNull())
        *this = Object();
    if (!IsObject())
        ThrowExpected("an object");
    // A replaced member keeps its place. A new one goes to the end and may move the others in
    // memory, which ends references and pointers gained earlier.
    if (Json* existing = Find(name))
        return *existing = std::move(member);
    return std::get<std::vector<JsonMember>>(value)
        .emplace_back(JsonMember{std::string(name), std::move(member)})
        .value;
}

bool Json::Remove(std::string_view name) {
    auto* members = std::get_if<std::vector<JsonMember>>(&value);
    if (!members)
        return false;
    const auto found = std::ranges::find(*members, name, &JsonMember::name);
    if (found == members->end())
        return false;
    members->erase(found);
    return true;
}

void Json::Append(Json item) {
    if (IsNull())
        *this = List();
    Items().push_back(std::move(item));
}

std::size_t Json::Size() const {
    return IsList() ? Items().size() : IsObject() ? Members().size() : 0;
}

bool Json::operator==(const Json& other) const {
    // The whole number 1 and the fraction 1.0 therefore differ.
    if (GetKind() != other.GetKind())
        return false;
    switch (GetKind()) {
    case Kind::Null:
        return true;
    case Kind::Bool:
        return AsBool() == other.AsBool();
    case Kind::Whole:
        return AsWhole() == other.AsWhole();
    case Kind::Fraction:
        return AsDouble() == other.AsDouble();
    case Kind::Text:
        return AsText() == other.AsText();
    case Kind::List:
        return Items() == other.Items();
    case Kind::Object:
        // With equal sizes and unique names, finding each member on the other side is enough.
        // Every one is searched from the front, so the cost can grow with the square of the size.
        return Size() == other.Size() && std::ranges::all_of(Members(), [&](const JsonMember& member) {
                   const Json* theirs = other.Find(member.name);
                   return theirs && *theirs == member.value;
               });
    }
    return false;
}
