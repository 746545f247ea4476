#pragma once

#include "engine/assets/Asset.h"

class Sprite;
class TimeTrialTrackDef;

/// One track of the catalogue.
class TrackDef : public Asset {
public:
    static void Describe(Description<TrackDef>& d);

    /// Also the name of its scene.
    std::string trackID;
    /// The key of its name's text.
    std::string friendlyName;
    Ref<Sprite> trackImage;
    Ref<TimeTrialTrackDef> timeTrialDef;
};

/// One choice of a custom race's setting for mirrored tracks.
struct FlippedTrackMode {
    static void Describe(Description<FlippedTrackMode>& d);

    std::string name;
    std::string localization;
};
