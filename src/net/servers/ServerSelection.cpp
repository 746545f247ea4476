#include "net/servers/ServerSelection.h"

#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "race/core/LevelManager.h"

void ServerSelectionManager::Describe(Description<ServerSelectionManager>& d) {
    d.Field("buttonContainer", &ServerSelectionManager::buttonContainer, Mark::Required);
}

void ServerSelectionManager::OnStart() {
    buttonContainer->SetActive(false);
    Scenes::Load(std::string(LevelManager::StartupScene));
}

void ServerSelectionManager::SetServerType(ServerType type) const {
    Settings::Set(ServerTypeKey, std::to_underlying(type));
    Scenes::Load(std::string(LevelManager::StartupScene));
}

void ServerSelectionButton::Describe(Description<ServerSelectionButton>& d) {
    d.Field("serverType", &ServerSelectionButton::serverType);
    d.Method("OnPressed", &ServerSelectionButton::OnPressed);
}

void ServerSelectionButton::OnPressed() {
    InParents<ServerSelectionManager>()->SetServerType(serverType);
}
