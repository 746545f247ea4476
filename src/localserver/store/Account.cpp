#include "localserver/store/Account.h"

#include "engine/describe/Description.h"
#include "localserver/store/Refusal.h"

#include <algorithm>

void HiddenRecord::Describe(Description<HiddenRecord>& d) {
    d.Field("isBanned", &HiddenRecord::isBanned);
    d.Field("isNameless", &HiddenRecord::isNameless);
    d.Field("economySegment", &HiddenRecord::economySegment);
    d.Field("purchaserSegment", &HiddenRecord::purchaserSegment);
    d.Field("revision", &HiddenRecord::revision);
    d.Field("timersAt", &HiddenRecord::timersAt);
    d.Field("lastChestId", &HiddenRecord::lastChestId);
    d.Field("season", &HiddenRecord::season);
    d.Field("seasonLastSeen", &HiddenRecord::seasonLastSeen);
    d.Field("lastReset", &HiddenRecord::lastReset);
    d.Field("seasonChest", &HiddenRecord::seasonChest);
    d.Field("passesAhead", &HiddenRecord::passesAhead);
    d.Field("left", &HiddenRecord::left);
    d.Field("lastRace", &HiddenRecord::lastRace);
    d.Field("lastTrack", &HiddenRecord::lastTrack);
    d.Field("seasonChestsOwed", &HiddenRecord::seasonChestsOwed);
    d.Field("passClaims", &HiddenRecord::passClaims);
    d.Field("passChestsOwed", &HiddenRecord::passChestsOwed);
    d.Field("partyChestsOwed", &HiddenRecord::partyChestsOwed);
    d.Field("passWeek", &HiddenRecord::passWeek);
    d.Field("dailyChest", &HiddenRecord::dailyChest);
    d.Field("dailyChestAt", &HiddenRecord::dailyChestAt);
    d.Field("loginWeekStart", &HiddenRecord::loginWeekStart);
    d.Field("loginDaysClaimed", &HiddenRecord::loginDaysClaimed);
    d.Field("loginRewards", &HiddenRecord::loginRewards);
    d.Field("deals", &HiddenRecord::deals);
}

Json Account::Record() const {
    return Write(static_cast<const User&>(*this));
}

int& Account::Balance(std::string_view name) {
    const auto found = std::ranges::find(Balances, name, &BackendBalance::Name);
    Require(found != Balances.end(), "There is no such currency");
    return found->Amount;
}

BackendCar& Account::Kart(std::string_view id) {
    const auto found = std::ranges::find(Cars, id, &BackendCar::Name);
    Require(found != Cars.end(), "There is no such kart");
    return *found;
}
