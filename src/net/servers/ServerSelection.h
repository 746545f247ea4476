#pragma once

#include "backend/client/ServerType.h"
#include "engine/scene/SceneObject.h"

/// The testers' choice of servers, which stands between the splash and the start-up. Players pass it unseen.
class ServerSelectionManager : public Component {
public:
    static constexpr std::string_view ServerTypeKey = "ServerType";

    static void Describe(Description<ServerSelectionManager>& d);

    void OnStart() override;
    /// Stores the choice and goes on.
    void SetServerType(ServerType type) const;

    Ref<SceneObject> buttonContainer;
};

/// One choice of the `ServerSelectionManager` above it.
class ServerSelectionButton : public Component {
public:
    static void Describe(Description<ServerSelectionButton>& d);

    void OnPressed();

    ServerType serverType = ServerType::TEST;
};
