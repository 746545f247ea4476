#pragma once

#include "backend/data/SharedData.h"

/// Of the server; the game has a `Season` of its own.
struct ServerSeason {
    /// From 1.
    int number = 1;
    DateTime start;
};

/// The lists of the game data that go by dates. The built-in document names every kind of pass, party and special event
/// once; here they take turns without end.
class GameCalendar {
public:
    explicit GameCalendar(const Json& builtIn);

    /// Brings the lists of a document and of what was read from it to this day: what runs now, and what begins in the
    /// next two months. A list that somebody else has changed since the last time stays as it is.
    void Update(Json& document, SharedData& data, ServerSeason season, DateTime today);
    /// Also of a season that is long over.
    SharedZestPassSeason PassOf(int season) const;
    /// Also of a party that is long over. Null for an id that none of them has had.
    const Party* PartyKind(std::string_view partyId) const;

private:
    struct DatedList {
        const char* section;
        const char* name;
        /// As the document had it last.
        Json written;
    };

    template<class Item>
    static void Replace(Json& document, DatedList& list, std::vector<Item>& read, std::vector<Item> items);

    const SharedData kinds;
    DatedList passes{"ZestPassData", "Passes", {}};
    DatedList parties{"PartySettings", "Parties", {}};
    DatedList events{"SpecialEvents", "Events", {}};
};
