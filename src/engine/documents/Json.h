#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

/// A document holds something else than its reader needs.
class JsonError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

struct JsonMember;

/// A JSON value. Members keep their order, a replaced one its place; equality ignores the order.
/// Whole and fractional numbers stay apart, and convert when asked.
class Json {
public:
    enum class Kind { Null, Bool, Whole, Fraction, Text, List, Object };
    enum class Layout { Compact, Indented };
    /// What becomes of a key that an object has twice.
    enum class Twins { LastCounts, Refused };

    Json();
    Json(std::nullptr_t);
    template<std::same_as<bool> B>
    Json(B truth) : Json(std::in_place, truth) {}
    template<std::integral I>
        requires(!std::same_as<I, bool>)
    Json(I whole) : Json(std::in_place, static_cast<std::int64_t>(whole)) {}
    Json(double fraction);
    /// 0.1f is written 0.1, and reads back as the same float.
    Json(float fraction);
    Json(std::string text);
    Json(std::string_view text);
    Json(const char* text);
    Json(const Json& other);
    Json(Json&& other) noexcept;
    Json& operator=(Json other) noexcept;
    ~Json();

    static Json List();
    static Json List(std::vector<Json> items);
    static Json Object();
    static Json Object(std::initializer_list<JsonMember> members);

    /// Never throws: logs one line, which begins with `origin` if there is one, and gives nothing.
    static std::optional<Json> Parse(std::string_view text, std::string_view origin = {});
    /// Throws a `JsonError` that tells line and column.
    static Json ParseOrThrow(std::string_view text, Twins twins = Twins::LastCounts);
    /// Broken UTF-8 is replaced; numbers that JSON can't hold become null.
    std::string Text(Layout layout = Layout::Compact) const;

    Kind GetKind() const { return static_cast<Kind>(value.index()); }
    bool IsNull() const { return GetKind() == Kind::Null; }
    bool IsBool() const { return GetKind() == Kind::Bool; }
    bool IsNumber() const { return GetKind() == Kind::Whole || GetKind() == Kind::Fraction; }
    bool IsText() const { return GetKind() == Kind::Text; }
    bool IsList() const { return GetKind() == Kind::List; }
    bool IsObject() const { return GetKind() == Kind::Object; }

    // The wrong kind throws. A fraction asked for as a whole number is rounded, halves to even.
    bool AsBool() const;
    std::int64_t AsWhole() const;
    double AsDouble() const;
    const std::string& AsText() const;
    std::vector<Json>& Items();
    const std::vector<Json>& Items() const;
    std::span<JsonMember> Members();
    std::span<const JsonMember> Members() const;

    /// As a truth value, a number, an enum by its number, a text or a `Json`. Records are read by `Read<T>`.
    template<class T>
    T As() const;

    /// Empty if there is no such member or this is no object. It holds until the object is changed.
    Json* Find(std::string_view name);
    const Json* Find(std::string_view name) const;
    bool Has(std::string_view name) const { return Find(name) != nullptr; }
    /// The member, or null if there is none.
    const Json& operator[](std::string_view name) const;
    /// Missing or null gives `otherwise`; the wrong kind throws.
    template<class T>
    T Get(std::string_view name, T otherwise = {}) const {
        const Json& member = (*this)[name];
        return member.IsNull() ? otherwise : member.As<T>();
    }

    /// Null becomes an object first. Gives the member.
    Json& Set(std::string_view name, Json member);
    bool Remove(std::string_view name);
    /// Null becomes a list first.
    void Append(Json item);
    /// Of a list or an object; else 0.
    std::size_t Size() const;

    bool operator==(const Json& other) const;

    [[noreturn]] void ThrowExpected(std::string_view what) const;

private:
    friend class JsonBuilder;

    Json(std::in_place_t, bool truth);
    Json(std::in_place_t, std::int64_t whole);

    std::variant<std::monostate, bool, std::int64_t, double, std::string, std::vector<Json>, std::vector<JsonMember>>
        value;
};

struct JsonMember {
    std::string name;
    Json value;
};

template<class T>
T Json::As() const {
    if constexpr (std::same_as<T, bool>) {
        return AsBool();
    } else if constexpr (std::is_enum_v<T>) {
        return static_cast<T>(As<std::underlying_type_t<T>>());
    } else if constexpr (std::integral<T>) {
        const std::int64_t whole = AsWhole();
        if (!std::in_range<T>(whole))
            ThrowExpected("a number in range");
        return static_cast<T>(whole);
    } else if constexpr (std::floating_point<T>) {
        return static_cast<T>(AsDouble());
    } else if constexpr (std::same_as<T, Json>) {
        return *this;
    } else {
        static_assert(std::same_as<T, std::string>, "records and containers are read by Read<T>");
        return AsText();
    }
}
