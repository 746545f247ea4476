#include "net/transport/Message.h"

#include "core/JsonExtensions.h"
#include "engine/documents/Codes.h"

#include <algorithm>
#include <utility>

std::vector<Message> Message::GetMultiplayerPackets(Bytes& unfinished, std::span<const std::uint8_t> received) {
    std::vector<Message> messages;
    while (true) {
        const auto type = std::ranges::find_if(received, [](std::uint8_t byte) { return byte > MaxMessageByte; });
        unfinished.insert(unfinished.end(), received.begin(), type);
        if (type == received.end())
            return messages;
        messages.emplace_back(std::exchange(unfinished, {}), static_cast<Type>(*type)).DecompressData();
        received = {type + 1, received.end()};
    }
}

void Message::DecompressData() {
    std::optional<Bytes> payload = Codes::FromBase64(StringValue());
    IsCompressed = !payload;
    if (payload)
        Data = std::move(*payload);
}

void Message::AppendFrame(Bytes& stream) const {
    const std::string text = Codes::ToBase64(Data);
    stream.insert(stream.end(), text.begin(), text.end());
    stream.push_back(std::to_underlying(MessageType));
}

Bytes Message::Frame() const {
    Bytes frame;
    AppendFrame(frame);
    return frame;
}

const Json* Message::Json() const {
    if (!std::exchange(isParsed, true))
        json = JsonExtensions::ParseJson(StringValue());
    return json ? &*json : nullptr;
}
