#pragma once

/// Where the services beside the backend listen. Clients learn them from the server list.
struct RoomPorts {
    int game = 0;
    int matchmaking = 0;
    int chat = 0;
};
