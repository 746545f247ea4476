#include "localserver/economy/CatchUp.h"

#include "localserver/economy/ChestSlots.h"
#include "localserver/economy/SeasonCalendar.h"
#include "localserver/economy/Wallet.h"
#include "localserver/economy/Workshop.h"
#include "localserver/progress/PartyRun.h"
#include "localserver/store/Transaction.h"

#include <climits>

namespace {

/// Moves the moment on by whole seconds, so that no fraction is lost. A clock that was set back costs no time.
int SecondsPassed(std::optional<DateTime>& since, DateTime now) {
    if (!since || now < *since)
        since = now;
    const int64_t seconds = (now - *since).ticks / TimeSpan::ticksPerSecond;
    since->ticks += seconds * TimeSpan::ticksPerSecond;
    return int(std::min<int64_t>(seconds, INT_MAX));
}

} // namespace

void CatchUp(const Transaction& transaction, Account& player) {
    const DateTime lastSeen = player.hidden.timersAt.value_or(transaction.now);
    const int seconds = SecondsPassed(player.hidden.timersAt, transaction.now);
    Wallet::Renew(player, transaction.world.newPlayer.Balances);
    Wallet::Refill(player, seconds);
    ChestSlots::Update(transaction, player, seconds);
    SeasonCalendar::Update(transaction, player, lastSeen);
    PartyRun::Update(transaction, player);
    Workshop::UpdateKarts(transaction.data, player);
}
