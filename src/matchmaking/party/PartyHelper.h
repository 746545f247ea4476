#pragma once

struct Party;

/// Parties are race series with rules of their own, each of which runs for some days.
class PartyHelper {
public:
    /// Null while none is running. It holds until the game data is replaced.
    static const Party* GetCurrentParty();
};
