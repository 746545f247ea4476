#include "net/transport/SocketHelper.h"

#include "net/transport/TcpConnection.h"

SocketHelper::SocketHelper()
    : transport([](std::string host, int port) { return std::make_shared<TcpConnection>(std::move(host), port); }) {}

std::shared_ptr<SocketConnection> SocketHelper::CreateConnection(std::string host, int port) {
    return connections.emplace_back(transport(std::move(host), port));
}

void SocketHelper::OnFixedStep() {
    StepAll(&SocketConnection::FixedUpdate);
}

void SocketHelper::OnFrame() {
    StepAll(&SocketConnection::Update);
    std::erase_if(connections, [](const auto& connection) { return connection->IsFinished(); });
}

void SocketHelper::OnLateFrame() {
    StepAll(&SocketConnection::LateUpdate);
}

// Backwards, so that a connection that a listener opens is first stepped in the next pass.
void SocketHelper::StepAll(void (SocketConnection::*step)()) {
    for (std::size_t index = connections.size(); index-- > 0;)
        (connections[index].get()->*step)();
}

void SocketHelper::OnDestroy() {
    for (const std::shared_ptr<SocketConnection>& connection : std::exchange(connections, {})) {
        connection->Disconnect();
        connection->HandleEvents();
    }
}
