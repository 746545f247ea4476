#include "race/core/TimeTrialTrackDef.h"

#include "engine/assets/TextAsset.h"
#include "engine/describe/Description.h"

void TimeTrialBotScore::Describe(Description<TimeTrialBotScore>& d) {
    d.Field("GhostData", &TimeTrialBotScore::GhostData, Mark::Required);
    d.Field("BotName", &TimeTrialBotScore::BotName);
    d.Field("RewardChest", &TimeTrialBotScore::RewardChest);
}

void TimeTrialTrackDef::Describe(Description<TimeTrialTrackDef>& d) {
    d.Field("RegularBotEntries", &TimeTrialTrackDef::RegularBotEntries);
    d.Field("HiddenBotEntry", &TimeTrialTrackDef::HiddenBotEntry);
}
