/*
 * Turns the seconds told by the backend into dates, prices the early opening of chests, and names
 * the fields of the records. GetNextTime and GetDoneTime count from the moment of their first call
 * and keep the result in a mutable member, so later calls return the same date instead of one that
 * moves along with the clock. GetDoneTime adds a margin, which EarlyOpeningPrice takes off again;
 * the two must change together.
 */
#include "backend/player/BackendRecords.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "engine/describe/Description.h"
#include "engine/time/Time.h"

#include <cmath>

namespace {

/// A chest counts as done a little late, so that the backend surely agrees.
constexpr double doneTimeMargin = 2;

} // namespace

DateTime BackendBalance::GetNextTime() const {
    // Once set, the date stays: later changes to SecondsSince or to the period don't reach it, and
    // a copy of the balance takes it along.
    if (!nextTime) {
        const bool isLive = Backend::Instance() && Backend::Instance()->serverType == ServerType::LIVE;
        // Without a Backend instance the server counts as not live, so the debug period can apply.
        // With 2 hours per unit and 600 seconds gone, the next unit comes in 7200 - 600 = 6600
        // seconds.
        const double period = !isLive && DebugSecondsPerUnit > 0 ? DebugSecondsPerUnit : HoursPerUnit * 3600.0;
        nextTime = Time::UtcNow().AddSeconds(period - SecondsSince);
    }
    return *nextTime;
}

int BackendChest::EarlyOpeningPrice(DateTime doneTime) {
    // A started second counts in full: a done time 62.3 seconds away leaves 60.3 without the
    // margin, which becomes 61.
    const int secondsLeft = int(std::ceil((doneTime - Time::UtcNow()).TotalSeconds() - doneTimeMargin));
    // Once only the margin is left, opening is free and GetPrice isn't asked, so no lowest price
    // can apply.
    return secondsLeft > 0 ? Shared::sharedData().Settings.EarlyChestPurchase.GetPrice(secondsLeft) : 0;
}

DateTime BackendChest::GetDoneTime() const {
    if (!doneTime)
        doneTime = Time::UtcNow().AddSeconds(SecondsLeft + doneTimeMargin);
    return *doneTime;
}

// The cached nextTime is left out because it is derived from the clock; the same goes for doneTime
// of a chest.
void BackendBalance::Describe(Description<BackendBalance>& d) {
    d.Field("Amount", &BackendBalance::Amount);
    d.Field("Name", &BackendBalance::Name);
    d.Field("HoursPerUnit", &BackendBalance::HoursPerUnit);
    d.Field("DebugSecondsPerUnit", &BackendBalance::DebugSecondsPerUnit);
    d.Field("AmountPerUnit", &BackendBalance::AmountPerUnit);
    d.Field("MaxAmount", &BackendBalance::MaxAmount);
    d.Field("SecondsSince", &BackendBalance::SecondsSince);
}

void BackendChest::Describe(Description<BackendChest>& d) {
    d.Field("Id", &BackendChest::Id);
    d.Field("CanOpen", &BackendChest::CanOpen);
    d.Field("SecondsLeft", &BackendChest::SecondsLeft);
    d.Field("Name", &BackendChest::Name);
    d.Field("Source", &BackendChest::Source);
    d.Field("Placement", &BackendChest::Placement);
    d.Field("State", &BackendChest::State);
}

void BackendHighscore::Describe(Description<BackendHighscore>& d) {
    d.Field("Id", &BackendHighscore::Id);
    d.Field("Leaderboard", &BackendHighscore::Leaderboard);
    d.Field("Score", &BackendHighscore::Score);
    d.Field("Filter", &BackendHighscore::Filter);
    d.Field("GlobalPosition", &BackendHighscore::GlobalPosition);
    d.Field("FriendsPosition", &BackendHighscore::FriendsPosition);
}

void BackendReward::Describe(Description<BackendReward>& d) {
    d.Field("Type", &BackendReward::Type);
    d.Field("TypeInfo", &BackendReward::TypeInfo);
    d.Field("Source", &BackendReward::Source);
    d.Field("Amount", &BackendReward::Amount);
}

void CareerReward::Describe(Description<CareerReward>& d) {
    d.Field("CupId", &CareerReward::CupId);
    d.Field("TrackId", &CareerReward::TrackId);
    d.Field("RewardBits", &CareerReward::RewardBits);
}

void PartyProgress::Describe(Description<PartyProgress>& d) {
    d.Field("PartyId", &PartyProgress::PartyId);
    d.Field("CurrentChallenge", &PartyProgress::CurrentChallenge);
    d.Field("LivesLeft", &PartyProgress::LivesLeft);
}
