#include "localserver/store/Transaction.h"

#include "localserver/economy/CatchUp.h"

Transaction::Transaction(ServerWorld& world)
    : world(world), now(world.clock.Now()), data(world.Data()), random(world.random), database(world.database) {
    world.BeginDay(now);
}

void Transaction::Commit(const std::function<void()>& work) {
    database.InTransaction([&] {
        work();
        SaveAccounts();
    });
}

void Transaction::SaveAccounts() {
    for (const auto& [id, account] : accounts)
        account.isDeleted ? world.players.Delete(id) : world.players.Save(account);
}

Account& Transaction::Player(int id) {
    Account* account = FindPlayer(id);
    Require(account != nullptr, "There is no such player", Refusal::Status::NotFound);
    return *account;
}

Json Transaction::PublicRecord(int id) const {
    std::optional<Account> stored = world.players.Load(id);
    Require(stored.has_value(), "There is no such player", Refusal::Status::NotFound);
    CatchUp(*this, *stored);
    return stored->GetPublicObject();
}

Account* Transaction::FindPlayer(int id) {
    if (const auto loaded = accounts.find(id); loaded != accounts.end())
        return &loaded->second;
    std::optional<Account> stored = world.players.Load(id);
    if (!stored)
        return nullptr;
    CatchUp(*this, *stored);
    return &accounts.emplace(id, std::move(*stored)).first->second;
}
