#pragma once

#include "engine/interface/SpriteGraphic.h"

#include <span>

/// A road of the career's map: its sprite as a band through some points.
class CareerBandImage : public SpriteGraphic {
public:
    static constexpr float bandWidth = 20;

    void Build(MeshBuilder& mesh) override;

protected:
    /// Also puts it beneath its siblings.
    void SetBand(std::span<const Vec3> worldPoints, Ref<Sprite> picture, Color tint);
    virtual std::span<const Vec2> DrawnPoints() const { return points; }

    /// In the rectangle's own space.
    std::vector<Vec2> points;

private:
    Color vertexColor = Color::black;
};

/// A straight band.
class CareerCupLineImage : public CareerBandImage {
public:
    void SetPoints(Ref<Sprite> picture, Vec3 worldFrom, Vec3 worldTo, Color tint);
};

/// A band with bends, which can grow from its start to its end at an even pace.
class CareerCupPathImage : public CareerBandImage {
public:
    static void Describe(Description<CareerCupPathImage>& d);

    void SetPoints(std::span<const Vec3> worldPoints, Ref<Sprite> picture, Color tint, bool reveals);
    /// Lets it grow anew.
    void Animate();

    void OnLateFrame() override;

    /// The even steps in which it grows, and the seconds that they take together.
    int sampleCount = 300;
    float animationTime = 3;

private:
    std::span<const Vec2> DrawnPoints() const override;
    void Resample();

    std::vector<Vec2> uniformPoints;
    bool animate = false;
    float animationTimer = 0;
};
