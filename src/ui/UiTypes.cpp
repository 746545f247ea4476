/*
 * Adds the general interface components to the given type table, along with a few from the garage
 * and social folders.
 */
#include "engine/describe/Types.h"
#include "garage/KartShowcase.h"
#include "social/CheckBadWords.h"
#include "social/NameColorer.h"
#include "ui/InputHint.h"
#include "ui/KeyShortcut.h"
#include "ui/MenuStateController.h"
#include "ui/PopupManager.h"
#include "ui/QuickRaceMenu.h"
#include "ui/settings/SettingsManager.h"

void AddUiTypes(Types& types) {
    types.Add<CheckBadWords>();
    types.Add<InputHint>();
    types.Add<KartShowcase>();
    types.Add<KeyShortcut>();
    types.Add<MenuStateController>();
    types.Add<NameColorer>();
    // No header above bears this name: the type comes in with one of the others.
    types.Add<PopupController>();
    types.Add<PopupManager>();
    types.Add<QuickRaceMenu>();
    types.Add<SettingsManager>();
}
