#pragma once

#include "engine/scene/Component.h"

class Image;
class Sprite;
class Text;

/// What only online races show: how good the connection to the others is, and the last seconds before a race that
/// somebody else has won is closed.
class OnlineRaceDisplay : public Component {
public:
    static void Describe(Description<OnlineRaceDisplay>& d);

    void OnFrame() override;

    void ShowLatency(float milliseconds);
    /// Shown below ten seconds; negative while there is no limit.
    void ShowTimeLeft(float seconds);

    Ref<Image> connectionIndicator;
    Ref<Sprite> badConnection, mediumConnection, goodConnection;
    /// It is shown and hidden with its parent.
    Ref<Text> timeLeftIndicator;

private:
    float updateConnectionTimer = 0;
};
