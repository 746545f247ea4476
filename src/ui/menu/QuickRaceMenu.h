#pragma once

#include "engine/scene/Component.h"
#include "kart/data/KartUpgradeType.h"
#include "race/menus/SinglePlayerMenuController.h"

#include <vector>

class Image;
class Text;

/// The menu's one screen: the player chooses a kart, which is on show, a track, laps and rivals, and races.
class QuickRaceMenu : public Component {
public:
    struct StatBar {
        static void Describe(Description<StatBar>& d);

        KartUpgradeType stat = KartUpgradeType::SPEED;
        Ref<Image> bar;
    };

    static void Describe(Description<QuickRaceMenu>& d);

    void OnStart() override;

    /// These go so many entries on, round the end of their list.
    void StepKart(int steps);
    void StepTrack(int steps);
    void StepLaps(int steps);
    void StepRivals(int steps);
    void Race();
    void Quit();

    Ref<Text> kartName, kartDescription, trackName, laps, rivals;
    Ref<Image> trackImage;
    std::vector<StatBar> statBars;

private:
    void ShowKart();
    void ShowRace();

    SinglePlayerSettings settings;
};
