#pragma once

#include "engine/assets/Asset.h"
#include "engine/scene/Component.h"

#include <string>

/// One lesson of the first races, as content/Tutorials/ID.json has it.
class RaceTutorialConfig : public Asset {
public:
    static void Describe(Description<RaceTutorialConfig>& d);

    std::string headerLocalizationTag;
    std::string descriptionLocalizationTag;
};

/// Stops the race and shows the words of a lesson in a popup, until the player closes it.
class TutorialHelper : public Component {
public:
    void ShowTutorial(const std::string& tutorialID);
};
