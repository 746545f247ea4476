/*
 * Shows a token only where it is of use: the game type must be listed, the event or party must be
 * running, and the party's current quest must have the wanted type. OnStart asks this once, so a
 * quest that changes during the race doesn't bring a token back or take it away. On the kart's
 * side, KartEventCollectableController counts a token and then hands it the kart's object to fly
 * into.
 */
#include "weapons/pickups/EventCollectableController.h"

#include "backend/data/SharedSocial.h"
#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "matchmaking/party/PartyHelper.h"
#include "progression/career/FtueCupController.h"
#include "progression/events/SpecialEventManager.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestUtility.h"
#include "race/core/GameManager.h"
#include "race/results/ResultsController.h"

#include <algorithm>

void EventCollectableController::Describe(Description<EventCollectableController>& d) {
    d.Base<FlyingCollectable>();
    d.Field("eventID", &EventCollectableController::eventID);
    d.Field("enabledGameTypes", &EventCollectableController::enabledGameTypes);
    d.Field("targetQuestTypeID", &EventCollectableController::targetQuestTypeID);
    d.Field("visibleDuringFtue", &EventCollectableController::visibleDuringFtue);
    d.Field("disableOnRaceFinish", &EventCollectableController::disableOnRaceFinish);
    d.Field("resetCooldown", &EventCollectableController::resetCooldown);
}

void EventCollectableController::OnCreate() {
    if (disableOnRaceFinish)
        ResultsController::OnLoadResults.Add(this, &EventCollectableController::DisableCollectable);
}

void EventCollectableController::OnDestroy() {
    // This runs whatever disableOnRaceFinish says, so no handler outlives the object even if the
    // flag has changed since OnCreate.
    ResultsController::OnLoadResults.Remove(this, &EventCollectableController::DisableCollectable);
}

void EventCollectableController::OnStart() {
    FlyingCollectable::OnStart();
    if (!IsWanted())
        DisableCollectable();
}

void EventCollectableController::DisableCollectable() {
    // An inactive object also counts as taken in IsTaken, so a kart can't count a token that has
    // been switched off.
    object->SetActive(false);
}

bool EventCollectableController::IsEventRunning() const {
    const Party* party = PartyHelper::GetCurrentParty();
    return SpecialEventManager::IsSpecialEventActive(eventID) || (party && party->Id == eventID);
}

bool EventCollectableController::IsWanted() const {
    if (std::ranges::count(enabledGameTypes, GameManager::gameType) == 0 || !IsEventRunning())
        return false;
    const QuestData::QuestSlot* slot = QuestManager::GetCurrentPartyQuest();
    const Ref<QuestDef> quest = slot ? slot->QuestDef() : nullptr;
    // The last condition is asked only for a matching quest: until the cup is finished, the token
    // needs visibleDuringFtue.
    return quest && quest->typeID == targetQuestTypeID &&
           (visibleDuringFtue || FtueCupController::Instance()->IsFtueCupFinished());
}

void KartEventCollectableController::OnTrigger(Phase phase, Ref<Collider> other) {
    if (phase != Phase::Enter)
        return;
    // Collect starts the flight timer, which makes IsTaken true at once, so a second kart in the
    // same step adds nothing to its count.
    if (const Ref token = other->Get<EventCollectableController>(); token && !token->IsTaken()) {
        ++collectedCollectableAmount;
        token->Collect(object);
    }
}
