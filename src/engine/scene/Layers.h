#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

/// One of the 32 layers that content/Project.json names. In content it stands as its name.
struct Layer {
    int index = 0;

    /// Throws for a name that no layer has.
    static Layer Named(std::string_view name);

    std::string_view Name() const;
    bool operator==(const Layer&) const = default;
};

/// A set of layers. In content: a list of names, or "all".
struct LayerMask {
    std::uint32_t bits = 0;

    static const LayerMask all, none;

    constexpr LayerMask() = default;
    constexpr explicit LayerMask(std::uint32_t bits) : bits(bits) {}
    constexpr LayerMask(Layer layer) : bits(1u << layer.index) {}
    static LayerMask Of(std::initializer_list<std::string_view> names);

    constexpr bool Has(Layer layer) const { return (bits >> layer.index & 1) != 0; }
    constexpr LayerMask operator|(LayerMask other) const { return LayerMask(bits | other.bits); }
    constexpr LayerMask operator&(LayerMask other) const { return LayerMask(bits & other.bits); }
    constexpr LayerMask operator~() const { return LayerMask(~bits); }
    bool operator==(const LayerMask&) const = default;
};

inline constexpr LayerMask LayerMask::all{~0u}, LayerMask::none{0u};

/// One of the tags that content/Project.json names; the first means none. In content it stands as its name.
struct Tag {
    int index = 0;

    /// Throws for a name that no tag has.
    static Tag Named(std::string_view name);

    std::string_view Name() const;
    bool operator==(const Tag&) const = default;
    bool operator==(std::string_view name) const { return Name() == name; }
};
