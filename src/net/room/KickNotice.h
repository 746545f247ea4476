#pragma once

#include "net/transport/Message.h"

/// The command by which a server puts a client out of its room.
class KickNotice {
public:
    /// Why, if the message is such a notice.
    static std::optional<DisconnectReason> Read(const Message& message);
    /// Tells the player, and leads to the home screen.
    static void Show(DisconnectReason reason);
};
