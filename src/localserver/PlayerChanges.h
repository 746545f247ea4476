#pragma once

#include <string_view>

class User;

/// What a logged-in player may ask to change in the own record, given the request's body. Throws to refuse.
using PlayerChange = void (*)(User& player, std::string_view body);

/// The change that a request asks for; null when there is no such request.
PlayerChange FindPlayerChange(std::string_view method, std::string_view path);
