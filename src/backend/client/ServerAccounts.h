#pragma once

#include <string>
#include <string_view>

/// The settings hold one account at a time: that at the server which answers now. Those at other servers are put aside
/// and come back with their server, so that a visit loses nothing and no server is shown another's GUID.
namespace ServerAccounts {

/// The header by which a server tells, in every reply, who it is whatever its port.
constexpr std::string_view idHeader = "Server-Id";

/// `id` is empty for a server that tells none. True when the settings now hold other values than before.
bool Select(const std::string& host, const std::string& id);

/// The server says that it is one where the player has an account, but it answers at another address than then. Another
/// guest can say so, too: it gets nothing of that account until the player has told who invited them.
bool IsUnsure();
/// True as for `Select`.
bool TellWhetherSame(bool isSame);

/// What the server that answers now calls itself. Empty if it tells no name.
std::string CurrentId();

} // namespace ServerAccounts
