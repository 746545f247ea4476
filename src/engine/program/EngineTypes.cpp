/*
 * Registers the engine's own types with the given Types; Program::Begin calls it before it opens
 * the device or begins the scenes.
 */
#include "engine/program/EngineTypes.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/audio/AudioSource.h"
#include "engine/describe/Types.h"
#include "engine/interface/InterfaceTypes.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/RenderTypes.h"
#include "engine/scene/Transform.h"
#include "engine/video/VideoPlayer.h"

void AddEngineTypes(Types& types) {
    types.Add<Transform>();

    // physics
    types.Add<Body>();
    types.Add<BoxCollider>();
    types.Add<MeshCollider>();
    types.Add<SphereCollider>();

    // Render and interface types have lists of their own, so a new one of those belongs there and
    // not here.
    AddRenderTypes(types);

    // animation
    types.Add<Animator>();
    types.Add<Clip>();
    types.Add<ClipPlayer>();

    AddInterfaceTypes(types);

    // audio
    types.Add<AudioSource>();
    types.Add<VideoPlayer>();
}
