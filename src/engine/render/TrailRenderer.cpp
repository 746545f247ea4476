/*
 * Keeps a list of marks where the object has been, oldest first, and draws a band through them.
 * StepAll lets each enabled trail drop old marks and add the present place; Collect then turns the
 * marks into triangles, with width, colour and u taken from their age. Disabling clears the marks,
 * so a trail starts afresh when it is enabled again.
 */
#include "engine/render/TrailRenderer.h"

#include "engine/describe/Description.h"
#include "engine/render/Band.h"
#include "engine/scene/Roster.h"
#include "engine/scene/Transform.h"
#include "engine/time/Time.h"

void TrailRenderer::Describe(Description<TrailRenderer>& d) {
    d.Base<Renderer>();
    d.Field("emitting", &TrailRenderer::emitting);
    d.Field("seconds", &TrailRenderer::seconds);
    d.Field("startWidth", &TrailRenderer::startWidth);
    d.Field("endWidth", &TrailRenderer::endWidth);
    d.Field("minDistance", &TrailRenderer::minDistance);
    d.Field("colorOverLife", &TrailRenderer::colorOverLife);
    d.Field("facing", &TrailRenderer::facing);
}

void TrailRenderer::StepAll() {
    for (TrailRenderer* trail : Roster<TrailRenderer>::All())
        trail->Step();
}

Box TrailRenderer::Bounds() const {
    const Vec3 thickness = Vec3::one * std::max(startWidth, endWidth);
    // Starts from a real place, because a default box would stretch the bounds to wherever it
    // lies. Each mark is widened by the larger of the two widths.
    Box bounds = Box::Around(marks.empty() ? transform->Position() : marks[0].position, thickness);
    for (const Mark& mark : marks)
        bounds.Include(Box::Around(mark.position, thickness));
    return bounds;
}

void TrailRenderer::OnEnable() {
    Renderer::OnEnable();
    Roster<TrailRenderer>::Enter(this);
}

void TrailRenderer::OnDisable() {
    Renderer::OnDisable();
    Roster<TrailRenderer>::Leave(this);
    Clear();
}

void TrailRenderer::Collect(DrawList& list) {
    Band& band = Band::Fresh();
    for (std::size_t i = 0; i < marks.size(); ++i) {
        const Mark& mark = marks[i];
        // The direction at a mark runs from its neighbour before to the one after, which smooths
        // corners. At an end or beside a gap the mark takes the missing neighbour's place, so that
        // no direction reaches across a gap.
        const Mark& before = i > 0 && !mark.afterGap ? marks[i - 1] : mark;
        const Mark& after = i + 1 < marks.size() && !marks[i + 1].afterGap ? marks[i + 1] : mark;
        const float age = InverseLerp(0, seconds, static_cast<float>(Time::Now() - mark.time));
        band.Add({.position = mark.position,
                  .along = after.position - before.position,
                  .facing = facing == Facing::Ground ? mark.up : Band::FacingCamera(list.view, mark.position),
                  .width = Lerp(startWidth, endWidth, age),
                  .color = colorOverLife.At(age),
                  .u = age},
                 mark.afterGap);
    }
    Triangles triangles = TrianglesOf(band.vertices, band.indices);
    triangles.decal = facing == Facing::Ground;
    list.Add(triangles);
}

void TrailRenderer::Step() {
    // One mark that is too old stays, so that the end fades in place of jumping from mark to mark.
    const double oldest = Time::Now() - seconds;
    const auto firstLiving = std::ranges::find_if(marks, [&](const Mark& mark) { return mark.time > oldest; });
    // With `oldest` at 5 and marks from 3, 4 and 6, only the 3 goes. If all are too old, all go.
    if (firstLiving != marks.begin())
        marks.erase(marks.begin(), firstLiving == marks.end() ? firstLiving : firstLiving - 1);

    // True in the first step after emitting was off, and in the very first one, as `wasEmitting`
    // starts false.
    const bool afterGap = !std::exchange(wasEmitting, emitting);
    const Mark here{transform->Position(), transform->Up(), Time::Now(), afterGap};
    if (!emitting || (!marks.empty() && !afterGap && marks.back().position == here.position))
        return;
    // The last mark follows the object until it is far enough from the one before.
    const bool lastIsLoose = marks.size() >= 2 && !afterGap && !marks.back().afterGap &&
                             Distance(marks.back().position, marks[marks.size() - 2].position) < minDistance;
    // With `minDistance` 0.3 and marks at 0 and 0.2, a step to 0.35 replaces the 0.2. The next
    // step finds 0.35 far enough from 0, keeps it and adds another.
    if (lastIsLoose)
        marks.pop_back();
    marks.push_back(here);
}
