#include "localserver/web/Call.h"

#include "engine/base/Strings.h"
#include "engine/documents/Codes.h"
#include "localserver/clans/ClanRecords.h"
#include "localserver/economy/CatchUp.h"
#include "localserver/progress/QuestBook.h"

#include <algorithm>

Account& Call::Me() {
    Require(caller != nullptr, "The request isn't signed", Refusal::Status::Unauthorized);
    return *caller;
}

void Call::SetCaller(int id, std::string guid, std::string token) {
    caller = &Player(id);
    // The client knows a ban by this very word.
    Require(!caller->hidden.isBanned, "BANNED", Refusal::Status::Forbidden);
    caller->UserGuid = std::move(guid);
    caller->Token = std::move(token);
    QuestBook::Update(*this, *caller);
}

std::string Call::Query(std::string_view name) const {
    const size_t mark = request.path.find('?');
    if (mark == std::string::npos)
        return {};
    for (const std::string_view pair : Split(std::string_view(request.path).substr(mark + 1), '&')) {
        if (!pair.starts_with(std::string(name) + '='))
            continue;
        std::string value(pair.substr(name.size() + 1));
        std::ranges::replace(value, '+', ' ');
        const std::optional<std::string> decoded = Codes::PercentDecode(value);
        Require(decoded.has_value(), "The query is broken");
        return *decoded;
    }
    return {};
}

Json Call::UserReply(std::initializer_list<JsonMember> further) {
    CatchUp(*this, Me());
    QuestBook::Update(*this, Me());
    Json record = Me().Record();
    ClanRecords::AddTo(*this, Me().Id, record);
    // The client knows a reply that carries its record by "User" being the first member.
    Json reply = Json::Object({{"User", record}, {"Revision", ++Me().hidden.revision}});
    for (const JsonMember& member : further)
        reply.Set(member.name, member.value);
    return reply;
}
