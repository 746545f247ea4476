#pragma once

#include "net/room/ChatHelper.h"

/// The chat beside a custom race's room.
class CustomRaceChatHelper : public ChatHelper<CustomRaceChatHelper> {};
