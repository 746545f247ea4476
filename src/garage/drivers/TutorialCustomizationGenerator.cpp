#include "garage/drivers/TutorialCustomizationGenerator.h"

#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "garage/drivers/TutorialCustomizationButtons.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/KartCharacterController.h"
#include "progression/career/FtueCupController.h"
#include "race/core/RaceController.h"
#include "race/ui/UIController.h"

namespace {

Ref<KartCharacterController> OwnDriver() {
    return GameHelper::Instance()->GetPlayer()->Kart()->InChildren<KartCharacterController>();
}

} // namespace

void TutorialCustomizationGenerator::Describe(Description<TutorialCustomizationGenerator>& d) {
    d.Method("Generate", &TutorialCustomizationGenerator::Generate);
    d.Method("GenerateRandom", &TutorialCustomizationGenerator::GenerateRandom);
    d.Method("StartRace", &TutorialCustomizationGenerator::StartRace);
}

void TutorialCustomizationGenerator::OnEnable() {
    // By then the buttons have found their items.
    Start([this]() -> Routine {
        co_await EndOfFrame();
        GenerateDefault();
    });
}

void TutorialCustomizationGenerator::GenerateDefault() {
    currentCharacter = PlayerDataHelper::LoadCharacter(User::Me()->UserData.Find("CHARACTER"));
    for (const auto& button : AllInChildren<TutorialCustomizationButtonBase>())
        button->SetToDef(*currentCharacter);
    PutOnKart();
}

void TutorialCustomizationGenerator::Generate() {
    constexpr int mostGenerationsWithoutUnloading = 10;
    currentCharacter = CharacterBuilder::Instance()->GetDefaultCharacter();
    for (const auto& button : AllInChildren<TutorialCustomizationButtonBase>())
        currentCharacter->Wear(button->GetSelectedDef());
    PutOnKart();

    if (++generationsSinceLastClean > mostGenerationsWithoutUnloading) {
        Assets::UnloadUnused();
        generationsSinceLastClean = 0;
    }
}

void TutorialCustomizationGenerator::GenerateRandom() {
    for (const auto& button : AllInChildren<TutorialCustomizationButtonBase>())
        button->SetRandom();
    Generate();
}

void TutorialCustomizationGenerator::StartRace() {
    if (!currentCharacter)
        return;
    UIController::Instance()->SetCustomizationMenuActive(false);
    UIController::Instance()->SetGameUiActive(true);
    FtueCupController::Instance()->SetFtueCustomizationDone();
    RaceController::Instance()->OnCustomizationDone();
    OwnDriver()->PlayLoopingCustomAnimation("character_start_1");

    User::Me()->ChangeUserData("CHARACTER", PlayerDataHelper::GetCharacterJson(currentCharacter));
    PlayerDataHelper::SaveMyUserData();
    OnCharacterSelectionConfirmed.Raise("NEW_SYSTEM");
}

void TutorialCustomizationGenerator::PutOnKart() const {
    const Ref<KartCharacterController> driver = OwnDriver();
    driver->SpawnCharacter(currentCharacter, /*isMe*/ true, /*hideShoes*/ true, 0);
    // As in the menus, the face stays in sight.
    driver->PlayLoopingCustomAnimation("character_menu");
}
