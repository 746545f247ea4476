#pragma once

#include "engine/describe/TypeOf.h"

#include <optional>
#include <string>

/// What happened in a clan, as a line of its chat tells it.
struct ClanInfoMessage {
    static constexpr const char* JoinType = "JOINED";
    static constexpr const char* LeftType = "LEFT";
    static constexpr const char* PromotedType = "PROMOTED";
    static constexpr const char* DemotedType = "DEMOTED";
    static constexpr const char* KickedType = "KICKED";
    static constexpr const char* InvitedType = "INVITED";
    static constexpr const char* CreatedType = "CREATED";
    static constexpr const char* ChangedSettingsType = "CHANGED_SETTINGS";
    static constexpr int nobody = -1;

    /// Whom the line names first.
    std::string CreatedUser;
    int CreatedUserId = 0;
    std::optional<std::string> TargetUser;
    /// The player whose role the line may show.
    int TargetUserId = nobody;
    std::string Type;

    static std::string GetJson(std::string createdUser, int createdUserId, std::optional<std::string> targetUser,
                               std::string type, int targetUserId);
    /// Tells the clan what the player has done.
    static void Send(const char* type, std::optional<std::string> targetUser = {});
    static void Describe(Description<ClanInfoMessage>& d);
};
