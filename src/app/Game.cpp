#include "app/Game.h"

#include "app/GameTypes.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Types.h"
#include "engine/scene/SceneObject.h"

void Game::Begin() {
    AddGameTypes(Types::Known());
    if (const Ref<SceneObject> managers = Assets::Load<SceneObject>("Managers"))
        SceneObject::Create(managers)->SurviveLoads();
}
