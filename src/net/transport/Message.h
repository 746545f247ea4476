#pragma once

#include "engine/base/Bytes.h"
#include "engine/documents/Json.h"

#include <optional>

enum class DisconnectReason { GRACEFUL, SERVER_CLOSED, CONNECTION_FAILED, ERROR, KICKED, RACE_ACTIVE };

/// What travels between a device and a server, and the frame that carries it: the payload in Base64, then the type.
/// Only a type is a byte above 127, so frames need no length. Nothing here logs but `Json`; it works on any thread.
class Message {
public:
    enum class Type : std::uint8_t { CommandPacket = 253, PingPacket = 254, RelayPacket = 255 };

    static constexpr std::uint8_t MaxMessageByte = 127;
    /// Whoever has sent this much without ending a frame is no peer of ours.
    static constexpr std::size_t maxFrameSize = std::size_t{1} << 20;

    Message(Bytes data, Type type) : Data(std::move(data)), MessageType(type) {}
    static Message Command(const ::Json& command) { return {ToBytes(command.Text()), Type::CommandPacket}; }
    static Message Relay(Bytes payload) { return {std::move(payload), Type::RelayPacket}; }

    /// The messages that `received` completes, in order; what begins the next one waits in `unfinished`, which the
    /// caller holds to `maxFrameSize`. A frame that is no Base64 comes as it is, with `IsCompressed` set.
    static std::vector<Message> GetMultiplayerPackets(Bytes& unfinished, std::span<const std::uint8_t> received);
    /// Appends this message as it goes on the wire.
    void AppendFrame(Bytes& stream) const;
    Bytes Frame() const;

    bool IsCommand() const { return MessageType == Type::CommandPacket; }
    bool IsPing() const { return MessageType == Type::PingPacket; }
    bool IsRelay() const { return MessageType == Type::RelayPacket; }
    std::string_view StringValue() const { return AsText(Data); }
    /// The payload, parsed at the first call. Null, with a line in the log, when it is no JSON object.
    const ::Json* Json() const;

    Bytes Data;
    Type MessageType;
    /// `Data` is still the frame's text.
    bool IsCompressed = false;

private:
    void DecompressData();

    mutable std::optional<::Json> json;
    mutable bool isParsed = false;
};
