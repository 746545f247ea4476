#include "localserver/progress/LoginCalendar.h"

#include "engine/describe/Description.h"
#include "engine/time/LocalTime.h"
#include "localserver/economy/Loot.h"
#include "localserver/store/Transaction.h"

namespace {

int DayOf(DateTime weekStart, DateTime now) {
    return int((LocalTimeOf(now).Date() - LocalTimeOf(weekStart).Date()).ticks / TimeSpan::ticksPerDay);
}

} // namespace

Json LoginCalendar::Status(const Transaction& transaction, Account& player) {
    const std::vector<std::string>& chests = transaction.world.balance.LoginChests;
    std::optional<DateTime>& start = player.hidden.loginWeekStart;
    const int day = start ? DayOf(*start, transaction.now) : -1;
    // Below 0 the clock was set back.
    if (day < 0 || day >= std::ssize(chests)) {
        start = transaction.now;
        player.hidden.loginDaysClaimed = 0;
    }
    return Json::Object({{"StartDate", start->Iso()},
                         {"RewardChestNames", Write(chests)},
                         {"ClaimStatus", player.hidden.loginDaysClaimed}});
}

void LoginCalendar::Claim(Transaction& transaction, Account& player, int day) {
    const std::vector<std::string>& chests = transaction.world.balance.LoginChests;
    const std::optional<DateTime>& start = player.hidden.loginWeekStart;
    Require(start && day >= 0 && day < std::ssize(chests), "There is no such day", Refusal::Status::NotFound);
    const int today = DayOf(*start, transaction.now);
    Require(today <= std::ssize(chests), "The week is over");
    Require(day <= today + 1, "The day hasn't come yet");
    Require((player.hidden.loginDaysClaimed >> day & 1) == 0, "The day has been claimed", Refusal::Status::Conflict);
    player.hidden.loginDaysClaimed |= 1 << day;
    Loot::Grant(transaction, player, chests[day], "dailyreward");
}
