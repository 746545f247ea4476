#include "matchmaking/party/PartyButtonHelper.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "matchmaking/party/PartyHelper.h"
#include "progression/career/FtueCupController.h"
#include "ui/menu/MenuLink.h"
#include "ui/tooltips/ToolTipManager.h"

void PartyButtonHelper::Describe(Description<PartyButtonHelper>& d) {
    d.Field("root", &PartyButtonHelper::root, Mark::Required);
    d.Field("partyNameText", &PartyButtonHelper::partyNameText, Mark::Required);
    d.Field("partyTimerText", &PartyButtonHelper::partyTimerText, Mark::Required);
    d.Field("menuLink", &PartyButtonHelper::menuLink, Mark::Required);
    d.Field("rewardMark", &PartyButtonHelper::rewardMark, Mark::Required);
    d.Method("CheckForOngoingParty", &PartyButtonHelper::CheckForOngoingParty);
}

void PartyButtonHelper::OnEnable() {
    Backend::OnBackendUpdate.Add(this, &PartyButtonHelper::ShowParty);
    Texts::changed.Add(this, &PartyButtonHelper::ShowParty);
    Start(KeepTimeFresh());
}

void PartyButtonHelper::OnDisable() {
    Backend::OnBackendUpdate.Remove(this, &PartyButtonHelper::ShowParty);
    Texts::changed.Remove(this, &PartyButtonHelper::ShowParty);
}

Routine PartyButtonHelper::KeepTimeFresh() {
    constexpr float secondsBetweenUpdates = 60;
    while (true) {
        ShowParty();
        co_await Seconds(secondsBetweenUpdates);
    }
}

void PartyButtonHelper::ShowParty() {
    const Party* party = PartyHelper::GetCurrentParty();
    if (!party)
        party = PartyHelper::GetAnyPartyStartingSoon();
    root->SetActive(party && FtueCupController::Instance()->IsFtueCupFinished());
    if (!party)
        return;
    partyNameText->SetText(Texts::Of(party->LocalizedName));
    partyTimerText->SetText(PartyHelper::GetPartyTimeLeftText());
    rewardMark->SetActive(PartyHelper::CanClaimReward());
}

void PartyButtonHelper::CheckForOngoingParty() {
    if (PartyHelper::GetCurrentParty())
        menuLink->ActivateLink();
    else
        ToolTipManager::Instance()->OpenToolTip(Texts::Format(
            Texts::Of("UI_TOOLTIP_STARTING_IN"), partyNameText->GetText(), PartyHelper::GetPartyTimeLeftText()));
}
