#include "localserver/store/GameCalendar.h"

#include "engine/describe/Description.h"

namespace {

// A game asks for its data once and may run for weeks.
constexpr TimeSpan outlook{60 * TimeSpan::ticksPerDay};
constexpr TimeSpan betweenParties{14 * TimeSpan::ticksPerDay};
/// The first challenge of a party while the tracks hold an event's tokens.
constexpr char tokenQuest[] = "PARTY_COLLECT_X_EVENT_COLLECTABLES";

/// By month and day, every year: the one that runs on this day, or else the next.
SharedSpecialEvent Yearly(SharedSpecialEvent event, DateTime today) {
    const DateTime first = DateTime::Parse(event.StartDate).value();
    const TimeSpan length = DateTime::Parse(event.EndDate).value() - first;
    DateTime::Calendar start = first.ToCalendar();
    start.year = today.ToCalendar().year - 1;
    while (DateTime::FromCalendar(start) + length <= today)
        ++start.year;
    event.StartDate = DateTime::FromCalendar(start).Iso();
    event.EndDate = (DateTime::FromCalendar(start) + length).Iso();
    return event;
}

bool IsDuringAnEvent(const Party& party, const std::vector<SharedSpecialEvent>& events) {
    return std::ranges::any_of(events, [&](const SharedSpecialEvent& event) {
        const SharedSpecialEvent dated = Yearly(event, party.StartDate);
        return DateTime::Parse(dated.StartDate) <= party.StartDate && party.EndDate <= DateTime::Parse(dated.EndDate);
    });
}

/// Each run has an id of its own: players' progress in it is kept by that.
std::vector<Party> PartiesFrom(const std::vector<Party>& kinds, const std::vector<SharedSpecialEvent>& events,
                               DateTime today) {
    std::vector<Party> parties;
    if (kinds.empty())
        return parties;
    const DateTime first = kinds.front().StartDate;
    const int64_t past = std::max<int64_t>((today - first).ticks / betweenParties.ticks, 0);
    for (int64_t run = past;; ++run) {
        Party party = kinds[run % kinds.size()];
        const TimeSpan length = party.EndDate - party.StartDate;
        party.Id += "_" + std::to_string(run + 1);
        party.StartDate = first + TimeSpan{run * betweenParties.ticks};
        party.EndDate = party.StartDate + length;
        if (party.StartDate > today + outlook)
            return parties;
        if (IsDuringAnEvent(party, events))
            party.Challenges.front().Quest = tokenQuest;
        if (party.EndDate > today)
            parties.push_back(party);
    }
}

} // namespace

GameCalendar::GameCalendar(const Json& builtIn) : kinds(Read<SharedData>(builtIn)) {
    for (DatedList* list : {&passes, &parties, &events})
        list->written = builtIn[list->section][list->name];
}

void GameCalendar::Update(Json& document, SharedData& data, ServerSeason season, DateTime today) {
    std::vector<SharedSpecialEvent> yearly = kinds.SpecialEvents.Events;
    Replace(document, passes, data.ZestPassData.Passes, {PassOf(season.number), PassOf(season.number + 1)});
    Replace(document, parties, data.PartySettings.Parties, PartiesFrom(kinds.PartySettings.Parties, yearly, today));
    for (SharedSpecialEvent& event : yearly)
        event = Yearly(event, today);
    Replace(document, events, data.SpecialEvents.Events, std::move(yearly));
}

SharedZestPassSeason GameCalendar::PassOf(int season) const {
    const std::vector<SharedZestPassSeason>& looks = kinds.ZestPassData.Passes;
    SharedZestPassSeason pass = looks.at((season - 1) % looks.size());
    pass.Season = season;
    return pass;
}

const Party* GameCalendar::PartyKind(std::string_view partyId) const {
    const std::string_view name = partyId.substr(0, partyId.rfind('_'));
    const std::vector<Party>& parties = kinds.PartySettings.Parties;
    const auto kind = std::ranges::find(parties, name, &Party::Id);
    return kind == parties.end() ? nullptr : &*kind;
}

template<class Item>
void GameCalendar::Replace(Json& document, DatedList& list, std::vector<Item>& read, std::vector<Item> items) {
    Json* section = document.Find(list.section);
    if (!section || (*section)[list.name] != list.written)
        return;
    section->Set(list.name, list.written = Write(items));
    read = std::move(items);
}
