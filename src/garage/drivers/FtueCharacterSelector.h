#pragma once

#include "engine/scene/Component.h"
#include "garage/drivers/StandingDriver.h"

class CharacterDef;
class CharacterSkinDef;

/// One of the drivers that a new player chooses between, standing in the interface. It saves nothing.
class FtueCharacterSelector : public Component {
public:
    static void Describe(Description<FtueCharacterSelector>& d);

    /// It shows a copy, so that trying skins leaves the authored look alone.
    void SetCharacterDef(const Ref<CharacterDef>& look);
    const Ref<CharacterDef>& GetCharacterDef() const { return characterDef; }
    void UpdateSkin(const Ref<CharacterSkinDef>& skin);
    void ShowCustomisationReaction(ExpressionType type, bool canOverrideReaction) const {
        driver.React(type, canOverrideReaction);
    }

    Ref<SceneObject> characterRoot;

private:
    Ref<CharacterDef> characterDef;
    StandingDriver driver;
};
