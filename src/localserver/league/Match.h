#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

class ServerWorld;
struct Account;
struct Party;

/// What holds for all races of a queue: the league's, or that of a party while it runs.
struct QueueRules {
    static constexpr std::string_view ranked = "Ranked";

    std::string queue;
    int seats = 0;
    /// Null in the league.
    const Party* party = nullptr;

    /// Nothing when there is no such queue now.
    static std::optional<QueueRules> Of(const ServerWorld& world, const std::string& queue);
};

/// One race that the matchmaker has arranged.
struct Match {
    static constexpr std::string_view roomPrefix = "match-";

    std::string id;
    std::string queue;
    std::vector<int> playerIds;
    int averageTrophies = 0;
    int seats = 0;
    std::string track;
    bool isMirrored = false;
    int laps = 3;
    int itemMode = 0;
    std::string forcedKart;

    static Match Make(ServerWorld& world, const QueueRules& rules, std::span<const Account* const> players);

    std::string RoomName() const { return std::string(roomPrefix) + id; }
    bool IsRanked() const { return queue == QueueRules::ranked; }
};
