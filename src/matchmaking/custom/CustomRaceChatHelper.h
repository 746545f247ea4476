#pragma once

#include "net/room/ChatHelper.h"

/// The chat beside a custom race's room.
class CustomRaceChatHelper : public ChatHelper<CustomRaceChatHelper> {
    std::string RoomToWriteTo() const override { return netClient.Room->Name; }
};
