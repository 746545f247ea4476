#include "race/core/TrackDef.h"

#include "engine/describe/Description.h"
#include "engine/render/Sprite.h"
#include "race/core/TimeTrialTrackDef.h"

void TrackDef::Describe(Description<TrackDef>& d) {
    d.Field("trackID", &TrackDef::trackID);
    d.Field("friendlyName", &TrackDef::friendlyName);
    d.Field("trackImage", &TrackDef::trackImage);
    d.Field("timeTrialDef", &TrackDef::timeTrialDef);
}

void FlippedTrackMode::Describe(Description<FlippedTrackMode>& d) {
    d.Field("name", &FlippedTrackMode::name);
    d.Field("localization", &FlippedTrackMode::localization);
}
