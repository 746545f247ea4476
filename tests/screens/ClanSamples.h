#pragma once

// A team as the screens about teams show it, with the longest names that players give.

namespace ClanSamples {

/// The game's home screen, with the team's emblem and an invitation.
void ShowEmblem();
void OpenHome();
void OpenHomeAfterSeason();
void OpenOwnProfile();
void OpenProfileOfTeamOfOne();
void OpenOtherProfile();
void OpenFoundTeams();
void OpenChat();
void OpenInvitesPopup();
void OpenInvitesScreen();
void OpenSettings();
void OpenPartRequest();

} // namespace ClanSamples
