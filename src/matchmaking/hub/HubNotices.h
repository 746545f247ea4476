#pragma once

/// The things that may want the player's attention on the home screen.
namespace HubNotices {

/// At most one for each visit; the others wait for the next.
void ShowMostPressing();

} // namespace HubNotices
