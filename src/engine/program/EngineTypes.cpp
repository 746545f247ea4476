#include "engine/program/EngineTypes.h"

#include "engine/audio/AudioSource.h"
#include "engine/describe/Types.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"

#include "engine/scene/Transform.h"

void AddEngineTypes(Types& types) {
    types.Add<Transform>();

    // physics
    types.Add<Body>();
    types.Add<BoxCollider>();
    types.Add<MeshCollider>();
    types.Add<SphereCollider>();

    // render

    // animation

    // interface

    // audio
    types.Add<AudioSource>();
}
