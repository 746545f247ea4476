/*
 * Sets the game up on a running engine and winds it down again. Begin adds the types before it
 * loads the first asset, because content refers to them by name, and the objects it creates are
 * kept through later scene loads.
 */
#include "app/Game.h"

#include "app/GameTypes.h"
#include "backend/client/Backend.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Types.h"
#include "engine/program/Program.h"
#include "engine/scene/SceneObject.h"
#include "progression/career/FtueCupController.h"
#include "services/platform/Services.h"

void Game::Begin(Entry entry) {
    AddGameTypes(Types::Known());
    Services::UseLocal();
    if (const Ref<SceneObject> managers = Assets::Load<SceneObject>("Managers"))
        SceneObject::Create(managers)->SurviveLoads();
    if (Program::Options().isForDevelopers)
        SceneObject::Create(Assets::Load<SceneObject>("DeveloperTools"))->SurviveLoads();
    if (const Ref<FtueCupController>& firstCup = FtueCupController::Instance())
        firstCup->isSkipped = entry == Entry::Midway;
}

void Game::Leave() {
    constexpr double patience = 3;
    const auto isDone = [] {
        const Ref<Backend>& backend = Backend::Instance();
        // Without a backend there is nothing to wait for; otherwise both the saving and the owed
        // rewards must be through.
        return !backend || !(backend->IsSaving() || backend->IsRewardOwed());
    };
    Program::Leave(isDone, patience);
}
