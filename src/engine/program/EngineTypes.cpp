#include "engine/program/EngineTypes.h"

#include "engine/describe/Types.h"

#include "engine/scene/Transform.h"

void AddEngineTypes(Types& types) {
    types.Add<Transform>();

    // physics

    // render

    // animation

    // interface

    // audio
}
