#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

/// The names of one enum's values. The compiler spells them out, so no list is kept by hand; only the values from
/// `first` to `first + count - 1` have names here.
class EnumNames {
public:
    struct Entry {
        std::string name;
        int value;
    };

    static constexpr int first = -1;
    static constexpr int count = 256;

    template<class E>
    static const EnumNames& Of() {
        static const EnumNames names(SpellAll<E>(std::make_integer_sequence<int, count>{}));
        return names;
    }

    std::span<const Entry> Entries() const { return entries; }
    /// The number as text for a value without a name.
    std::string NameOf(long long value) const;
    /// By the exact name, then in any letter case.
    std::optional<int> ValueOf(std::string_view name) const;

private:
    explicit EnumNames(std::string_view spelling);

    template<auto... Values>
    static const char* Spell() {
        return __PRETTY_FUNCTION__;
    }
    template<class E, int... Index>
    static const char* SpellAll(std::integer_sequence<int, Index...>) {
        static_assert(std::is_scoped_enum_v<E>);
        return Spell<static_cast<E>(first + Index)...>();
    }

    std::vector<Entry> entries;
};

template<class E>
std::string EnumName(E value) {
    return EnumNames::Of<E>().NameOf(static_cast<long long>(value));
}

template<class E>
std::optional<E> ParseEnum(std::string_view name) {
    const std::optional<int> value = EnumNames::Of<E>().ValueOf(name);
    return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}

template<class E>
std::vector<E> EnumValues() {
    std::vector<E> values;
    for (const EnumNames::Entry& entry : EnumNames::Of<E>().Entries())
        values.push_back(static_cast<E>(entry.value));
    return values;
}
