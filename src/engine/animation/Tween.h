#pragma once

#include "engine/animation/Ease.h"
#include "engine/base/Function.h"
#include "engine/base/Ref.h"
#include "engine/math/Vectors.h"

#include <memory>

class SceneObject;

/// Moves objects over game time. A tween reads its start when it begins, ends quietly when its target is gone, and goes
/// on when its creator is.
namespace Tween {

struct Id {
    std::uint64_t number = 0;
};

/// `PingPong` goes there and back for ever; calls are made on each way there.
enum class Repeat { Once, PingPong };

Id Move(const Ref<SceneObject>& object, Vec3 world, float seconds, Ease ease = Ease::Linear);
Id MoveLocal(const Ref<SceneObject>& object, Vec3 local, float seconds, Ease ease = Ease::Linear);
Id Scale(const Ref<SceneObject>& object, Vec3 localScale, float seconds, Ease ease = Ease::Linear);
/// To a rotation in the world, along the shorter way.
Id Rotate(const Ref<SceneObject>& object, Vec3 euler, float seconds, Ease ease = Ease::Linear);

class Timeline;

/// Tweens, waits and calls, one after another:
///
///     Tween::Sequence().Then(Tween::Move(…)).With(Tween::Scale(…)).Wait(1).Call([] { … }).Run();
class Sequence {
public:
    Sequence();
    ~Sequence();

    Sequence& Call(Function<void()> call);
    Sequence& Wait(float seconds);
    /// Takes over a tween that has just been made. It begins when all before it has ended.
    Sequence& Then(Id tween);
    /// The same, but it begins together with the one before.
    Sequence& With(Id tween);
    /// Leaves the sequence empty.
    Id Run(Repeat repeat = Repeat::Once);

private:
    std::unique_ptr<Timeline> timeline;
    float lastBegin = 0;
};

bool IsRunning(Id id);
/// Leaves the objects where they are.
void Cancel(Id id);
/// Cancels every tween and sequence that moves `object`.
void CancelAll(const Ref<SceneObject>& object);
/// All tweens jump to their ends and all remaining calls are made, in order. What those calls start runs as usual.
void CompleteAll();

// For the program's frame.
void Advance();
void Reset();

} // namespace Tween
