/*
 * Measures how large a thing looks in a view and shows one level's renderers by writing their
 * hiddenByDetail flags. OnEnable enters the component in the roster that ChooseAll walks. The
 * flags hold one view's choice at a time, so ChooseAll must run again before another view is
 * drawn.
 */
#include "engine/render/LevelsOfDetail.h"

#include "engine/describe/Description.h"
#include "engine/scene/Roster.h"

void LevelsOfDetail::Level::Describe(Description<Level>& d) {
    d.Field("height", &Level::height);
    d.Field("renderers", &Level::renderers);
}

void LevelsOfDetail::Describe(Description<LevelsOfDetail>& d) {
    d.Field("levels", &LevelsOfDetail::levels);
}

void LevelsOfDetail::ChooseAll(const View& view) {
    for (LevelsOfDetail* each : Roster<LevelsOfDetail>::All())
        each->Choose(view);
}

void LevelsOfDetail::OnEnable() {
    Roster<LevelsOfDetail>::Enter(this);
}

void LevelsOfDetail::OnDisable() {
    Roster<LevelsOfDetail>::Leave(this);
    // Otherwise the flags of the last choice would stay, with no later Choose to change them.
    for (const Level& level : levels)
        Hide(level, false);
}

void LevelsOfDetail::Choose(const View& view) {
    const std::optional<Box> bounds = FullBounds();
    if (!bounds)
        return;
    const Vec3 size = bounds->Size();
    const float height = view.HeightOnScreen(bounds->Centre(), std::max({size.x, size.y, size.z}));

    // All are hidden before one is shown, so a renderer listed in two levels is visible if either
    // is chosen.
    for (const Level& level : levels)
        Hide(level, true);
    // The order decides: with heights 0.08 and 0, a share of 0.05 fails the first and takes the
    // second. If none fits, all stay hidden.
    const auto chosen = std::ranges::find_if(levels, [&](const Level& level) { return height >= level.height; });
    if (chosen != levels.end())
        Hide(*chosen, false);
}

std::optional<Box> LevelsOfDetail::FullBounds() const {
    std::optional<Box> bounds;
    if (levels.empty())
        return bounds;
    for (const Ref<Renderer>& renderer : levels[0].renderers) {
        if (renderer && bounds)
            bounds->Include(renderer->Bounds());
        else if (renderer)
            bounds = renderer->Bounds();
    }
    return bounds;
}

void LevelsOfDetail::Hide(const Level& level, bool hidden) {
    for (const Ref<Renderer>& renderer : level.renderers)
        if (renderer)
            renderer->hiddenByDetail = hidden;
}
