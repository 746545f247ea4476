/*
 * Adds the splash components to the given type table, where a new one needs its own line.
 */
#include "engine/describe/Types.h"
#include "startup/splash/LoadSceneAfterVideo.h"
#include "startup/splash/LogoFader.h"
#include "startup/splash/SplashImageController.h"
#include "startup/splash/VersionText.h"

void AddSplashTypes(Types& types) {
    types.Add<LoadSceneAfterVideo>();
    types.Add<LogoFader>();
    types.Add<SplashImageController>();
    types.Add<VersionText>();
}
