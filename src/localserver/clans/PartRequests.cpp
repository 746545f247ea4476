#include "localserver/clans/PartRequests.h"

#include "backend/FindBy.h"
#include "localserver/clans/Membership.h"
#include "localserver/economy/Wallet.h"
#include "localserver/economy/Workshop.h"
#include "localserver/store/Transaction.h"
#include "social/clans/PartRequest.h"

namespace {

struct Request {
    int id = 0;
    int player = 0;
    std::string part;
    int wanted = 0;
    DateTime created;
    /// One entry for each copy.
    std::vector<int> donors;
};

std::vector<Request> SelectRequests(const Transaction& transaction, const char* condition,
                                    std::initializer_list<Database::Value> values) {
    const std::string statement =
        std::string("SELECT id, player, part, wanted, created FROM partRequests WHERE ") + condition + " ORDER BY id";
    std::vector<Request> requests;
    for (const Database::Row& row : transaction.database.Rows(statement.c_str(), values)) {
        Request request{std::stoi(row[0]), std::stoi(row[1]), row[2], std::stoi(row[3]), {std::stoll(row[4])}, {}};
        for (const Database::Row& gift : transaction.database.Rows(
                 "SELECT donor, copies FROM partDonations WHERE request = ? ORDER BY rowid", {request.id}))
            request.donors.insert(request.donors.end(), size_t(std::stoi(gift[1])), std::stoi(gift[0]));
        requests.push_back(std::move(request));
    }
    return requests;
}

Json RequestRecord(const Transaction& transaction, const Request& request) {
    Json donors = Json::List();
    for (const int donor : request.donors)
        donors.Append(donor);
    return Json::Object({{"Id", request.id},
                         {"UserId", request.player},
                         {"UserName", transaction.world.players.NameOf(request.player)},
                         {"PartId", request.part},
                         {"Max", request.wanted},
                         {"Progress", int(request.donors.size())},
                         {"CreatedAt", request.created.Iso()},
                         {"UserDonations", donors}});
}

using Limits = OrderedMap<Rarity, int> PartRequestDonateLimit::*;

/// 0 for a rarity that can't be asked for.
int LimitFor(const SharedData& data, Limits kind, const std::string& partName, int trophies) {
    const SharedCarPart* part = FindBy(data.Parts, &SharedCarPart::Name, partName);
    Require(part != nullptr, "There is no such part");
    for (const PartRequestDonateLimit& tier : data.PartRequestSettings.Constraints)
        if (trophies < tier.MaxRank) {
            const int* limit = (tier.*kind).Find(part->Rarity);
            return limit ? *limit : 0;
        }
    return 0;
}

/// Without a visit: the asker may be away, and their season must wait for them.
void GiveTo(const Transaction& transaction, int player, const std::string& part, int copies) {
    Account asker = transaction.world.players.Load(player).value();
    Workshop::AddParts(asker, part, copies);
    transaction.world.players.Save(std::move(asker));
}

/// Who has finished the part gives what they can't use, and copies that they don't have.
void TakeFrom(const SharedData& data, Account& donor, const std::string& partName, int copies) {
    const auto own = std::ranges::find(donor.Parts, partName, &BackendPart::Name);
    Require(own != donor.Parts.end(), "Not enough copies of the part");
    const Rarity rarity = FindBy(data.Parts, &SharedCarPart::Name, partName)->Rarity;
    const bool isFinished = !data.Cars.at(0).GetNextPartPrice(rarity, own->UsedCount);
    Require(isFinished || own->Count >= copies, "Not enough copies of the part");
    own->Count -= std::min(own->Count, copies);
}

} // namespace

Json PartRequests::Open(Transaction& transaction, const Account& player, const std::string& part) {
    const PartRequestSettings& rules = transaction.data.PartRequestSettings;
    Require(rules.PartRequestsEnabled, "No parts can be asked for now");
    const int clan = Membership::Of(transaction, player.Id).clan;
    const int wanted = LimitFor(transaction.data, &PartRequestDonateLimit::RequestLimits, part, player.SkillRating);
    Require(wanted > 0, "This part can't be asked for");
    // One that lies ahead comes from a clock that was, and holds up nothing.
    const Database::Row last = transaction.database.Run(
        "SELECT max(created) FROM partRequests WHERE player = ? AND created <= ?", {player.Id, transaction.now.ticks});
    Require(last[0].empty() ||
                (transaction.now - DateTime{std::stoll(last[0])}).TotalMinutes() >= rules.RequestCooldownMinutes,
            "You have asked for a part already", Refusal::Status::Conflict);

    transaction.database.Run("UPDATE partRequests SET isOpen = 0 WHERE player = ?", {player.Id});
    const Database::Row id = transaction.database.Run("INSERT INTO partRequests (player, clan, part, wanted, created, "
                                                      "isOpen) VALUES (?, ?, ?, ?, ?, 1) RETURNING id",
                                                      {player.Id, clan, part, wanted, transaction.now.ticks});
    return Find(transaction, clan, std::stoi(id[0])).value();
}

Json PartRequests::Donate(Transaction& transaction, Account& donor, int asker, int copies) {
    const int clan = Membership::Of(transaction, donor.Id).clan;
    const std::vector<Request> open = SelectRequests(transaction, "isOpen AND clan = ? AND player = ?", {clan, asker});
    Require(!open.empty() && asker != donor.Id, "This player asks for no part", Refusal::Status::Conflict);
    const Request& request = open.front();
    const int limit =
        LimitFor(transaction.data, &PartRequestDonateLimit::DonateLimits, request.part, donor.SkillRating);
    const int given = int(std::ranges::count(request.donors, donor.Id)), progress = int(request.donors.size());
    Require(copies > 0 && copies <= limit - given, "You can't give that many");
    Require(copies <= request.wanted - progress, "Nobody needs that many", Refusal::Status::Conflict);

    TakeFrom(transaction.data, donor, request.part, copies);
    GiveTo(transaction, asker, request.part, copies);
    Wallet::Credit(donor, Currency::coins, PartRequest::coinsPerCopy * copies);
    transaction.database.Run("INSERT INTO partDonations (request, donor, copies) VALUES (?, ?, ?) "
                             "ON CONFLICT DO UPDATE SET copies = copies + excluded.copies",
                             {request.id, donor.Id, copies});
    if (progress + copies == request.wanted)
        transaction.database.Run("UPDATE partRequests SET isOpen = 0 WHERE id = ?", {request.id});
    return Find(transaction, clan, request.id).value();
}

std::optional<Json> PartRequests::Find(const Transaction& transaction, int clan, int request) {
    const std::vector<Request> found = SelectRequests(transaction, "clan = ? AND id = ?", {clan, request});
    return found.empty() ? std::nullopt : std::optional(RequestRecord(transaction, found.front()));
}

std::vector<Json> PartRequests::OpenOnes(const Transaction& transaction, int clan) {
    std::vector<Json> records;
    for (const Request& request : SelectRequests(transaction, "isOpen AND clan = ?", {clan}))
        records.push_back(RequestRecord(transaction, request));
    return records;
}
