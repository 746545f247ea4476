#pragma once

/// The menu rests on one of its screens, and nothing lies above that or is about to come: no popup, payment or lesson,
/// no new league and no trophies on their way. So what has waited may come now.
bool IsMenuQuiet();
