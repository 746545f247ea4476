#include "localserver/store/ServerWorld.h"

#include "engine/assets/Content.h"
#include "engine/describe/Description.h"
#include "localserver/store/Migrations.h"
#include "localserver/store/Transaction.h"

ServerWorld::ServerWorld(const std::filesystem::path& dataFolder, uint64_t seed)
    : random(seed), database(dataFolder / "players.sqlite", migrations),
      newPlayer{Read<User>(Content::ReadJson("Backend/DefaultUser.json"))},
      balance(Read<ServerBalance>(Content::ReadJson("Backend/ServerBalance.json"))) {
    SetData(Content::ReadJson("Backend/DefaultShared.json"));
}

void ServerWorld::Transact(const std::function<void(Transaction&)>& work) {
    Transaction transaction(*this);
    transaction.Commit([&] { work(transaction); });
}

void ServerWorld::SetData(Json document) {
    data = Read<SharedData>(document);
    dataDocument = std::move(document);
}
