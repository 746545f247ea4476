#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <string>

class CharacterDef;

/// The creator for which the very first race waits: it dresses the driver in the player's kart as the buttons below it
/// say, and starts the race.
class TutorialCustomizationGenerator : public Component {
public:
    static inline Event<std::string> OnCharacterSelectionConfirmed;

    static void Describe(Description<TutorialCustomizationGenerator>& d);

    void OnEnable() override;

    /// Sets the buttons to the driver of the player's record.
    void GenerateDefault();
    /// Slots without a button get the default driver's items.
    void Generate();
    void GenerateRandom();
    void StartRace();

private:
    void PutOnKart() const;

    Ref<CharacterDef> currentCharacter;
    int generationsSinceLastClean = 0;
};
