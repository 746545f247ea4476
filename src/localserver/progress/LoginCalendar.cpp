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
    HiddenRecord& hidden = player.hidden;
    const auto isRunning = [&](DateTime start) {
        const int day = DayOf(start, transaction.now);
        // Below 0 the clock was set back.
        return day >= 0 && day < std::ssize(chests);
    };
    const std::optional<DateTime> start = hidden.loginWeekStart;
    const std::optional<LeftLoginWeek> earlier = hidden.left.loginWeek;
    const bool isOver = !start || !isRunning(*start);
    // While a clock was behind, a week began that has nothing of the real one.
    const bool isBack = earlier && isRunning(earlier->start) && (isOver || *start < earlier->start);
    if (isOver || isBack) {
        if (start)
            hidden.left.loginWeek = {*start, hidden.loginDaysClaimed};
        hidden.loginWeekStart = isBack ? earlier->start : transaction.now;
        hidden.loginDaysClaimed = isBack ? earlier->daysClaimed : 0;
    }
    return Json::Object({{"StartDate", hidden.loginWeekStart->Iso()},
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
