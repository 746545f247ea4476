#include "app/Game.h"

#include "app/GameTypes.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Types.h"
#include "engine/scene/SceneObject.h"
#include "services/platform/Services.h"

void Game::Begin() {
    AddGameTypes(Types::Known());
    Services::UseLocal();
    if (const Ref<SceneObject> managers = Assets::Load<SceneObject>("Managers"))
        SceneObject::Create(managers)->SurviveLoads();
}
