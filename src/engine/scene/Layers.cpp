/*
 * Turns the names of layers and tags into indices and back through the lists in the current
 * project settings. An index is a position in its list, so it holds only as long as the settings
 * keep their order.
 */
#include "engine/scene/Layers.h"

#include "engine/documents/Json.h"
#include "engine/scene/ProjectSettings.h"

#include <fmt/core.h>

#include <algorithm>

namespace {

int IndexOf(const std::vector<std::string>& names, std::string_view name, std::string_view what) {
    const auto found = std::ranges::find(names, name);
    if (found == names.end())
        throw JsonError(fmt::format("there is no {} \"{}\"", what, name));
    return static_cast<int>(found - names.begin());
}

} // namespace

Layer Layer::Named(std::string_view name) {
    return {IndexOf(ProjectSettings::Current().layers, name, "layer")};
}

std::string_view Layer::Name() const {
    return ProjectSettings::Current().layers.at(index);
}

// An empty list gives an empty mask; layers at index 0 and 3 give 1 | 8 = 9.
LayerMask LayerMask::Of(std::initializer_list<std::string_view> names) {
    LayerMask mask;
    for (const std::string_view name : names)
        mask = mask | Layer::Named(name);
    return mask;
}

Tag Tag::Named(std::string_view name) {
    return {IndexOf(ProjectSettings::Current().tags, name, "tag")};
}

std::string_view Tag::Name() const {
    return ProjectSettings::Current().tags.at(index);
}
