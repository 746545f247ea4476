#include "startup/Startup.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "startup/assets/AssetDownloadManager.h"

void Startup::OnAwake() {
    Start(AssetDownloadManager::Instance()->InitializeAssetSystem(false));
    Shared::OnSharedUpdated.Add(this, &Startup::OnSharedUpdated);
    Backend::OnUnauthorized.Add(this, &Startup::OnUnauthorized);
    Scenes::activeChanged.Add(this, &Startup::OnSceneChanged);
}

void Startup::Reconnect() {
    if (!Backend::HasLoggedIn() && !Backend::Instance()->IsRequesting)
        Shared::Instance()->UpdateShared(true, true);
}

void Startup::OnSharedUpdated() {
    const Ref<Backend>& backend = Backend::Instance();
    if (!Backend::HasLoggedIn() && !backend->IsLoggingIn && !Shared::sharedData().Settings.ForceMaintenance)
        backend->Login();
}

void Startup::OnUnauthorized(const std::string& code) {
    Log::Warning("The backend no longer accepts this login (" + code + ")");
    User::Me()->Token.clear();
}

void Startup::OnSceneChanged(const Scene&) {
    if (Scenes::ActiveName() == "mainmenu")
        Reconnect();
}
