#pragma once

#include "engine/base/Bytes.h"

enum class Protocol { TCP, UDP };

enum class DisconnectReason { GRACEFUL, SERVER_CLOSED, CONNECTION_FAILED, ERROR, KICKED, RACE_ACTIVE };

/// What travels between a device and a room's server.
struct Message {
    enum class Type : std::uint8_t { CommandPacket = 253, PingPacket = 254, RelayPacket = 255 };

    Bytes Data;
    Type MessageType = Type::RelayPacket;
};
