#pragma once

#include "engine/scene/Component.h"

class MenuLink;
class Text;

/// The home screen's way to the party. It shows while one runs, and for two days before.
class PartyButtonHelper : public Component {
public:
    static void Describe(Description<PartyButtonHelper>& d);

    void OnEnable() override;
    void OnDisable() override;

    /// Opens the party's screen, or tells when it begins.
    void CheckForOngoingParty();

private:
    void ShowParty();
    Routine KeepTimeFresh();

    Ref<SceneObject> root;
    Ref<Text> partyNameText, partyTimerText;
    Ref<MenuLink> menuLink;
    /// Shown while a challenge's chest waits.
    Ref<SceneObject> rewardMark;
};
