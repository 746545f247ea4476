/*
 * Draws a jagged line between two points and draws it afresh `framesPerSecond` times a second.
 * `Initialize` prepares the line renderer and empties it; `OnLateFrame` then calls `Redraw`, which
 * picks the next cell of the picture and new random points. An empty list of points is the sign
 * that a bolt is due at once.
 */
#include "presentation/environment/LightningScript.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/render/LineRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

void LightningScript::Describe(Description<LightningScript>& d) {
    d.Field("target", &LightningScript::target);
    d.Field("targetOffset", &LightningScript::targetOffset);
    d.Field("mat", &LightningScript::mat);
    d.Field("columns", &LightningScript::columns);
    d.Field("rows", &LightningScript::rows);
    d.Field("framesPerSecond", &LightningScript::framesPerSecond);
    d.Field("points", &LightningScript::points);
    d.Field("pointsDisplacement", &LightningScript::pointsDisplacement);
    d.Field("distanceBasedDisplacement", &LightningScript::distanceBasedDisplacement);
    d.Field("zDisplacement", &LightningScript::zDisplacement);
    d.Field("lineScale", &LightningScript::lineScale);
    d.Field("rend", &LightningScript::rend);
}

// Before `OnStart` has run there may be no renderer yet, and `OnStart` will set it up. Later
// enablings prepare the bolt here, as `OnStart` does not come again.
void LightningScript::OnEnable() {
    if (!rend)
        return;
    rend->SetEnabled(true);
    Initialize();
}

void LightningScript::OnDisable() {
    if (rend)
        rend->SetEnabled(false);
}

void LightningScript::OnLateFrame() {
    frameTimer += Time::Delta();
    // The second test spares a fresh bolt the wait, which is a tenth of a second at 10 a second.
    // It also lets a bolt without a target look again in each frame, so that it shows as soon as
    // it gets one.
    if (frameTimer < 1 / framesPerSecond && !rend->points.empty())
        return;
    frameTimer = 0;
    Redraw();
}

void LightningScript::Initialize() {
    constexpr int overOtherEffects = 500;
    if (!rend)
        rend = object->Add<LineRenderer>();
    // A bolt from a pool would first show where it struck last time.
    rend->points.clear();
    rend->order = overOtherEffects;
    // A renderer that already has a material keeps it.
    if (rend->shared.empty())
        rend->shared = {mat};
    // Shrinks the picture to one cell: 2 columns and 8 rows give a scale of 0.5 by 0.125.
    // `ShowNextCell` then moves just the offset.
    rend->Own()->SetScale("_MainTex", {1 / static_cast<float>(columns), 1 / static_cast<float>(rows)});
}

void LightningScript::Redraw() {
    rend->points.clear();
    if (!target)
        return;
    ShowNextCell();
    rend->startWidth = rend->endWidth = lineScale;

    const Vec3 from = transform->Position(), to = target->transform->ToWorld(targetOffset);
    const auto count = static_cast<float>(points);
    // A bolt of 10 metres with 5 points and a displacement of 0.1 strays up to 0.1 * 10 / 5 = 0.2
    // metres on an axis. Without the distance it would be 0.1 metres, whatever the length.
    const float reach = pointsDisplacement * (distanceBasedDisplacement ? Length(to - from) / count : 1);
    const auto stray = [reach] { return Random::looks.Float(-reach, reach); };
    rend->points.push_back(from);
    // The ends are added outside the loop and do not stray, so the bolt stays fixed to both
    // objects. With 5 points, those between lie at 0.25, 0.5 and 0.75 of the way.
    for (int point = 1; point < points - 1; ++point)
        rend->points.push_back(Lerp(from, to, static_cast<float>(point) / (count - 1)) +
                               Vec3{stray(), stray(), zDisplacement ? stray() : 0});
    rend->points.push_back(to);
}

void LightningScript::ShowNextCell() {
    index = (index + 1) % std::max(columns * rows, 1);
    // Cells are counted along the rows. With 2 columns and 8 rows, index 5 is row 2, column 1, and
    // the offset becomes 0.5 by 0.25.
    const auto [row, column] = std::div(index, std::max(columns, 1));
    rend->Own()->SetOffset("_MainTex", {static_cast<float>(column) / static_cast<float>(columns),
                                        static_cast<float>(row) / static_cast<float>(rows)});
}
