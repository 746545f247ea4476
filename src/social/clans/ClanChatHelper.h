#pragma once

#include "net/room/ChatHelper.h"
#include "social/clans/Clan.h"
#include "social/clans/ClanCustomRaceInvite.h"
#include "social/clans/PartRequest.h"

class Room;

/// Keeps the player in the chat room of their clan, by which its members also hear of part requests, invitations and
/// changes of the clan.
class ClanChatHelper : public ChatHelper<ClanChatHelper> {
public:
    /// A broadcast has changed the clan, and the player is still in it.
    static inline Event<> OnClanUpdated;

    void OnAwake() override;

    /// Joins, changes or leaves the room as the player's record demands.
    void CheckConnection();
    /// Tells the others of a change. They get the clan as the backend has it.
    void RemoteClanUpdate(std::optional<Clan> clan = {});
    void SendPartRequest(const PartRequest& partRequest);
    void SendCustomRaceInvite(const Room& room);
    /// Whether the clan was invited to that room in the last ten minutes.
    bool CustomRaceInviteExists(std::string_view id) const;

    static bool IsPartRequestMessage(const Message& message);
    static bool IsCustomRaceInviteMessage(const Message& message);
    // Nothing for a message that can't be read.
    static std::optional<PartRequest> GetPartRequest(const Message& message);
    static std::optional<ClanCustomRaceInvite> GetCustomRaceInvite(const Message& message);

protected:
    std::string RoomToWriteTo() const override;
    void ThisConnected() override;
    void ThisConnectionFailed() override;
    void ThisJoinedRoom() override;
    void ThisDisconnected(DisconnectReason reason) override;
    void ThisDataReceived(const Message& message) override;
    void ThisDataSent(const Message& message) override;
    void ThisPlayerJoined(std::shared_ptr<Player> member) override;
    void ThisPlayerLeft(std::shared_ptr<Player> member) override;

private:
    static constexpr float shortestPause = 1, longestPause = 60;

    void CheckConnectionIn(float seconds);
    void Receive(std::string_view clanJson);

    /// Before the next attempt. It grows until a room is joined.
    float pause = shortestPause;
    bool hasJoined = false;
    int checksPlanned = 0;
};
