#pragma once

/// The things that may want the player's attention on the home screen.
namespace HubNotices {

/// At most one for each visit; the others wait for the next.
void ShowMostPressing();
/// The calendar of login rewards, unless it has been seen today or something more pressing shows.
void ShowDailyReward();
/// That a race has lost its connection, on whichever screen it has led back to.
void TellOfLostConnection();
/// Once, to a player who has never used the platform's sign-in. False if it wasn't due.
bool SuggestSocialLogin();

} // namespace HubNotices
