/*
 * Keeps the one set of project-wide settings and answers from it which layers meet. Loading fills
 * the shared `current` through the described fields and then checks ranges and layer names; a
 * standard exception on the way becomes a log line and a false result. Readers share that one
 * object by reference, so a reference taken earlier shows the new values after a load.
 */
#include "engine/scene/ProjectSettings.h"

#include "engine/assets/Content.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"

namespace {

constexpr const char* projectFile = "Project.json";
constexpr std::size_t mostLayers = 32;

ProjectSettings current;

} // namespace

void ProjectSettings::Describe(Description<ProjectSettings>& d) {
    d.Field("fixedStep", &ProjectSettings::fixedStep);
    d.Field("scenes", &ProjectSettings::scenes);
    d.Field("icon", &ProjectSettings::icon);
    d.Field("layers", &ProjectSettings::layers);
    d.Field("tags", &ProjectSettings::tags);
    d.Field("meetings", &ProjectSettings::meetings);
}

const ProjectSettings& ProjectSettings::Current() {
    return current;
}

bool ProjectSettings::Load() {
    try {
        current = Read<ProjectSettings>(Content::ReadJson(projectFile));
        // Written as a negation so that NaN is refused too, since NaN > 0 is false.
        if (!(current.fixedStep > 0))
            throw JsonError("fixedStep: expected a number above 0");
        if (current.layers.empty() || current.layers.size() > mostLayers || current.tags.empty())
            throw JsonError(fmt::format("expected 1 to {} layers and at least one tag", mostLayers));
        // Looks every name of the table up, and so throws for one that no layer has.
        current.LayersThatMeet(Layer{});
        return true;
    } catch (const std::exception& error) {
        Log::Error(fmt::format("{}: {}", projectFile, error.what()));
        return false;
    }
}

// A pair counts from both sides: with "player": ["wall"], player gives wall and wall gives player.
// A layer meets itself if it is listed under its own name.
LayerMask ProjectSettings::LayersThatMeet(Layer layer) const {
    LayerMask partners;
    for (const auto& [name, others] : meetings) {
        for (const std::string& otherName : others) {
            const Layer one = Layer::Named(name);
            const Layer other = Layer::Named(otherName);
            if (one == layer || other == layer)
                partners = partners | (one == layer ? other : one);
        }
    }
    return partners;
}
