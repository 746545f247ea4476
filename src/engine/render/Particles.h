#pragma once

#include "engine/base/Random.h"
#include "engine/math/Curve.h"
#include "engine/render/Renderer.h"

/// What the game fixes about particles that it emits itself; the rest comes from the system.
struct Particle {
    /// In the world, or in the system's own space if that is local. The system's shape scatters them round it.
    std::optional<Vec3> position{};
    std::optional<Vec3> velocity{};
    std::optional<float> lifetime{};
    std::optional<float> size{};
    std::optional<float> rotation{};
    std::optional<float> spin{};
    /// The same seed gives the same particles; 0 is none.
    std::uint32_t seed = 0;
    std::optional<Color> color{};
};

/// A system of small pictures that are born, fly and fade: dust, sparks, flames, smoke, confetti. The content names
/// its fields as they stand here; pairs are the least and the most of a random value.
///
/// A particle's place follows from its birth and its age, so those that nobody draws cost nothing.
class Particles : public Renderer {
public:
    /// Point, Cone and Box shoot along the object's forward, Sphere to all sides, Ring outwards in the xy plane.
    enum class Shape { Point, Sphere, Cone, Box, Ring };
    /// `Velocity` points the picture's top along the flight; `Tumbling` turns it about all axes, like paper.
    enum class Facing { Camera, Velocity, Ground, Tumbling };

    struct Burst {
        float at = 0;
        int count = 0;

        static void Describe(Description<Burst>& d);
    };

    /// Empty: a soft dot.
    Ref<Material> material;
    bool playOnEnable = true;
    bool looping = true;
    float duration = 1;
    /// `Play` begins as if it had been running for a lifetime.
    bool prewarm = false;
    /// Particles move along with the object.
    bool localSpace = false;
    /// Drawn over all cameras, among the canvases that lie there.
    bool overlay = false;
    int limit = 200;
    /// A second, while it plays.
    float rate = 0;
    std::vector<Burst> bursts;

    Shape shape = Shape::Point;
    float radius = 0.1f;
    /// From a cone's axis to its side.
    float angle = 20;
    Vec3 box = Vec3::one;

    Vec2 lifetime{1, 1};
    Vec2 speed;
    /// The full width.
    Vec2 size{0.3f, 0.3f};
    Vec2 rotation;
    /// Degrees a second.
    Vec2 spin;
    Color startColor;
    /// Each particle takes one of them, times `startColor`.
    std::vector<Color> palette;

    /// Metres a second squared, downwards.
    float gravity = 0;
    /// How fast particles slow down: at 1 they keep about a third of their speed after a second.
    float drag = 0;
    /// How far particles sway off their way.
    float flutter = 0;
    Curve sizeOverLife;
    Gradient colorOverLife;

    Facing facing = Facing::Camera;
    /// For soft shapes that are born at the ground, which then doesn't cut them off. It bends them a little.
    bool fromGround = false;
    /// For `Velocity`: a particle is longer by the way of so many seconds.
    float stretch = 0.05f;
    /// The texture's columns and rows. A particle shows one tile at random, or all in turn.
    std::array<int, 2> tiles{1, 1};
    bool animateTiles = false;

    static void Describe(Description<Particles>& d);
    /// Once a frame, after everything has moved.
    static void StepAll();

    // These four take the systems below along.
    void Play();
    /// Lets the living fade.
    void Stop();
    void Pause();
    void Clear();

    void Emit(int count) { Emit({}, count); }
    void Emit(const Particle& particle, int count);
    /// It is emitting by itself.
    bool IsPlaying() const { return playing && !paused; }
    /// Here or below something is alive, or still to come.
    bool AnyAlive() const;
    int Count() const;

    Box Bounds() const override;
    void OnFieldsRead() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    bool IsEmpty() const override { return clock >= lastDeath; }
    bool IsInOverlay() const override { return overlay; }
    void Collect(DrawList& list) override;
    Ref<Texture> OwnTexture() const override;

private:
    friend class ParticleQuads;

    struct Born {
        double time = 0;
        Vec3 position, velocity;
        float lifetime = 0, size = 0, rotation = 0, spin = 0;
        Color color;
        std::uint32_t seed = 0;

        double Death() const { return time + lifetime; }
    };

    template<class F>
    void ForAllBelow(F&& change);
    void PlayAlone();
    void ClearAlone();
    void Step(float seconds);
    void EmitAtRate(float emittingSeconds, float frameSeconds);
    void EmitBursts(float seconds);
    bool HasRoom();
    void Bear(const Particle& given, Random& chance, float age = 0, Vec3 shift = {});
    Line PickStart(Random& chance) const;
    void ForgetDead();

    std::vector<Born> born;
    Random random{0};
    /// It stands still while the system is paused.
    double clock = 0;
    double firstDeath = 0, lastDeath = 0;
    bool playing = false, paused = false;
    float played = 0;
    float owed = 0;
    std::optional<Vec3> lastPosition;
};
