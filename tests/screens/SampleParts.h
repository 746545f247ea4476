#pragma once

#include "screens/ScreenSamples.h"

// Files that each give their own part of `ScreenSamples`.

/// Advertisements, and what they are offered for.
SamplesByName AdSamples();
/// A team, with the longest names that players give.
SamplesByName ClanSamples();
/// Players who know each other.
SamplesByName FriendSamples();
/// What sells bundles and the season pass.
SamplesByName OfferSamples();

// What several of them begin with.
void FillGarage(Account& player);
void FillEverySlot(Account& player);
void OpenOwnTeam();
