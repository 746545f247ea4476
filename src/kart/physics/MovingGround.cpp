/*
 * Compares the platform's pose with the one remembered at the last call and applies the difference
 * to the rider. StandOn has to supply a platform before Carry does anything.
 */
#include "kart/physics/MovingGround.h"

#include "engine/scene/Transform.h"

void MovingGround::StandOn(const Ref<Transform>& platform) {
    if (!platform) {
        root = {};
    } else if (!root) {
        // The pose is taken only on stepping on. Taking it again on each call would swallow
        // movement that Carry has yet to apply.
        root = platform;
        RememberPose();
    }
}

bool MovingGround::Carry(Transform& rider) {
    if (!root)
        return false;
    const Quat turn = root->Rotation() * Inverse(lastRotation);
    // The offset from the platform's old position is turned too, so a rider away from the centre
    // swings round with it.
    rider.SetPosition(root->Position() + turn * (rider.Position() - lastPosition));
    rider.SetRotation(Normalise(turn * rider.Rotation()));
    RememberPose();
    return true;
}

void MovingGround::RememberPose() {
    lastPosition = root->Position();
    lastRotation = root->Rotation();
}
