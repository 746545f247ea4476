/*
 * Turns points of the career's map into a flat band of triangles. SetBand converts world points to
 * the image's own space and marks the mesh as changed; Build then widens whatever DrawnPoints
 * returns. A path also holds evenly spaced samples of its course, and while it grows it draws an
 * ever longer front part of these instead of the real points.
 */
#include "progression/career/menus/CareerCupImages.h"

#include "engine/describe/Description.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

#include <cmath>

void CareerBandImage::SetBand(std::span<const Vec3> worldPoints, Ref<Sprite> picture, Color tint) {
    vertexColor = tint;
    SetSprite(std::move(picture));
    object->SetSiblingIndex(0);
    points.clear();
    for (const Vec3 world : worldPoints) {
        const Vec3 local = transform->ToLocal(world);
        points.emplace_back(local.x, local.y);
    }
    MarkChanged();
}

void CareerBandImage::Build(MeshBuilder& mesh) {
    const std::span<const Vec2> drawn = DrawnPoints();
    if (drawn.size() < 2)
        return;
    const Vec2 centre = PixelRect().Centre();
    for (std::size_t i = 0; i < drawn.size(); ++i) {
        // The last point has no successor and borrows the direction of the segment before it: of
        // three points, the third uses the second as its start.
        const std::size_t from = std::min(i, drawn.size() - 2);
        const Vec2 along = Normalise(drawn[from + 1] - drawn[from]);
        const Vec2 aside = Vec2(-along.y, along.x) * (bandWidth / 2);
        // Alternates between 0 and 1, so each segment spans the whole picture and every other one
        // runs it backwards, which leaves no jump at the joints.
        const auto v = static_cast<float>(i % 2);
        mesh.AddVertex(centre + drawn[i] + aside, vertexColor, {0, v});
        mesh.AddVertex(centre + drawn[i] - aside, vertexColor, {1, v});
    }
    // Each point gave two vertices, so a step of 2 is one segment: three points make 6 vertices
    // and 4 triangles.
    for (int first = 0; first + 3 < mesh.VertexCount(); first += 2) {
        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first + 1, first + 3, first + 2);
    }
}

void CareerCupLineImage::SetPoints(Ref<Sprite> picture, Vec3 worldFrom, Vec3 worldTo, Color tint) {
    SetBand(std::array{worldFrom, worldTo}, std::move(picture), tint);
}

void CareerCupPathImage::Describe(Description<CareerCupPathImage>& d) {
    d.Base<SpriteGraphic>();
    d.Field("sampleCount", &CareerCupPathImage::sampleCount);
    d.Field("animationTime", &CareerCupPathImage::animationTime);
}

void CareerCupPathImage::SetPoints(std::span<const Vec3> worldPoints, Ref<Sprite> picture, Color tint, bool reveals) {
    SetBand(worldPoints, std::move(picture), tint);
    Resample();
    animate = false;
    if (reveals)
        Animate();
}

void CareerCupPathImage::Resample() {
    float totalLength = 0;
    for (std::size_t i = 1; i < points.size(); ++i)
        totalLength += Distance(points[i - 1], points[i]);

    uniformPoints.clear();
    float lengthBefore = 0;
    for (std::size_t i = 1; i < points.size(); ++i) {
        const float length = Distance(points[i - 1], points[i]);
        while (std::ssize(uniformPoints) < sampleCount) {
            // How far the next sample lies into this segment. With two segments of 15 and 3
            // samples, these fall at 0, 10 and 20; the last is 5 into the second segment. The end
            // itself gets no sample.
            const float into = totalLength * uniformPoints.size() / sampleCount - lengthBefore;
            if (into >= length)
                break;
            uniformPoints.push_back(Lerp(points[i - 1], points[i], into / length));
        }
        lengthBefore += length;
    }
}

void CareerCupPathImage::Animate() {
    animate = true;
    animationTimer = 0;
    MarkChanged();
}

void CareerCupPathImage::OnLateFrame() {
    if (!animate)
        return;
    animationTimer += Time::Delta();
    // The frame that ends the growth still marks a change, so that the real points replace the
    // samples and the band reaches its end.
    animate = animationTimer <= animationTime;
    MarkChanged();
}

std::span<const Vec2> CareerCupPathImage::DrawnPoints() const {
    if (!animate)
        return points;
    // After 1.5 of 3 seconds, 150 of 300 samples are drawn.
    const float share = InverseLerp(0.0f, animationTime, animationTimer);
    return std::span(uniformPoints).first(static_cast<std::size_t>(std::ceil(uniformPoints.size() * share)));
}
