#pragma once

#include "engine/base/Function.h"

/// Trophies, coins, gems or tokens are on their way to their counters, which no popup should hide.
bool AreRewardsFlying();

/// The menu rests on one of its screens, and nothing lies above that or is about to come: no popup, payment or lesson,
/// no new league and nothing on its way to a counter. So what has waited may come now.
bool IsMenuQuiet();

/// For a popup that is to follow a change of the screen: it waits for the menu to be quiet, and is dropped if the
/// player goes elsewhere meanwhile.
void OpenWhenQuiet(Function<void()> open);
