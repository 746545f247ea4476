#pragma once

/// Which set of servers the client talks to.
enum class ServerType { LOCAL, TEST, LIVE };
