#include "backend/config/FeatureToggleHelper.h"

#include "backend/data/Shared.h"
#include "engine/describe/Description.h"

bool FeatureToggleHelper::GetToggle(FeatureToggleType type) {
    const SharedData& data = Shared::sharedData();
    switch (type) {
    case FeatureToggleType::Clans:
        return data.Clans.ClansEnabled;
    case FeatureToggleType::CreatingClan:
        return data.Clans.CreatingClansEnabled;
    case FeatureToggleType::ClanChat:
        return data.Clans.ChatEnabled;
    case FeatureToggleType::ClanCustomRaceInvites:
        return data.Clans.CustomRaceInvitesEnabled;
    case FeatureToggleType::PartRequests:
        return data.PartRequestSettings.PartRequestsEnabled;
    case FeatureToggleType::FullSearch:
        return data.Clans.FullSearchEnabled;
    case FeatureToggleType::ClanScrollSearch:
        return data.Clans.ScrollSearchEnabled;
    case FeatureToggleType::PartyMenuButton:
        return data.PartySettings.PartyMainMenuButtonEnabled;
    }
    return true;
}

void FeatureToggleSwitch::Describe(Description<FeatureToggleSwitch>& d) {
    // In content, "type" names the component itself.
    d.Field("feature", &FeatureToggleSwitch::type);
    d.Field("invert", &FeatureToggleSwitch::invert);
}

void FeatureToggleSwitch::OnCreate() {
    Shared::OnSharedUpdated.Add(this, &FeatureToggleSwitch::Set);
    Set();
}

void FeatureToggleSwitch::Set() {
    object->SetActive(FeatureToggleHelper::GetToggle(type) != invert);
}
