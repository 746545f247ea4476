#include "engine/describe/Types.h"
#include "garage/drivers/CharacterMenuController.h"
#include "garage/drivers/CharacterSelectionController.h"
#include "garage/drivers/CharacterSelector.h"
#include "garage/drivers/FtueCharacterSelector.h"
#include "garage/drivers/TutorialCustomizationButtons.h"
#include "garage/drivers/TutorialCustomizationController.h"
#include "garage/drivers/TutorialCustomizationGenerator.h"

void AddGarageDriverTypes(Types& types) {
    types.Add<CharacterMenuController>();
    types.Add<CharacterSelectionController>();
    types.Add<CharacterSelectionPopupHelper>();
    types.Add<CharacterSelector>();
    types.Add<FtueCharacterSelector>();
    types.Add<TutorialAccessoryPieceButton>();
    types.Add<TutorialCharacterPieceButton>();
    types.Add<TutorialCustomizationController>();
    types.Add<TutorialCustomizationGenerator>();
    types.Add<TutorialHairColorButton>();
    types.Add<TutorialSkinButton>();
}
