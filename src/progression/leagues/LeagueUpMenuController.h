#pragma once

#include "engine/scene/Component.h"

class Image;
class Text;

/// Celebrates the league that the player has just reached, and leads on to the track that came with it.
class LeagueUpMenuController : public Component {
public:
    static void Describe(Description<LeagueUpMenuController>& d);

    void OnEnable() override;

private:
    Ref<Text> leagueName, medalText;
    Ref<Image> leagueIcon;
    Ref<SceneObject> backButton, levelUnlockedButton;
};
