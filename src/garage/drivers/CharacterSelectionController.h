#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

class CharacterDef;
class CharacterSkinDef;
class FtueCharacterSelector;
class Graphic;

/// A new player's first choice: one of two drivers, and a skin that both of them try on.
class CharacterSelectionController : public Component {
public:
    /// With "male" or "female", or "skin" and its index.
    static inline Event<std::string> CharacterAppearanceChanged;

    static void Describe(Description<CharacterSelectionController>& d);

    void OnEnable() override;

    void SelectMaleCharacter(bool showReaction) { Select(false, showReaction); }
    void SelectFemaleCharacter(bool showReaction) { Select(true, showReaction); }
    /// An index beyond the offered skins counts as the nearest.
    void SelectSkinColor(int index);
    std::string SelectedCharacterId() const { return isFemaleSelected ? "female" : "male"; }
    void ShowSelectionConfirmReaction();
    void SaveSelectedCharacterData();

    Ref<CharacterDef> defaultMaleCharacter, defaultFemaleCharacter;
    std::vector<Ref<CharacterSkinDef>> initialCharacterSkins;
    Ref<FtueCharacterSelector> maleCharacterSelector, femaleCharacterSelector;
    /// All that marks the chosen driver: the light, the frame and the stars.
    Ref<SceneObject> maleGlow, femaleGlow;
    /// One for each skin. The Outline of the chosen one is switched on.
    std::vector<Ref<Graphic>> selectSkinButtons;
    int defaultSkinColorId = 2;

private:
    void Select(bool female, bool showReaction);
    void ShowSkin(int index);
    const Ref<CharacterSkinDef>& GetCharacterSkinById(int index) const;
    void EnableSkinColorButtonOutline(int index) const;
    FtueCharacterSelector& Selected() const;

    bool isFemaleSelected = false;
};

/// The button that ends that choice: the driver cheers, the look is saved, and the popup closes.
class CharacterSelectionPopupHelper : public Component {
public:
    /// With "male" or "female". Both come after the popup has closed.
    static inline Event<std::string> OnCharacterSelectionConfirmed;
    static inline Event<> DriverChosen;

    static void Describe(Description<CharacterSelectionPopupHelper>& d);

    void OnEnable() override;
    void OnClick();

    float characterSelectionConfirmDelay = 2.5f;

private:
    Routine Confirm();

    RoutineHandle confirming;
};
