#pragma once

#include "engine/scene/Component.h"

#include <string_view>
#include <utility>

class HttpRequest;

/// Tells the player in the menu, once, that settings or what they win can't be stored: mostly a disk is full.
class SaveWarning : public Component {
public:
    /// The server's answer to a change that its disk has no room for.
    static bool IsServerFull(const HttpRequest& request);
    /// The keys of a title and a text.
    static std::pair<std::string_view, std::string_view> Words(bool isServerFull);

    void OnCreate() override;
    void OnFrame() override;

private:
    void OnResponse(const HttpRequest& request);

    bool isServerFull = false;
    bool isTold = false;
};
