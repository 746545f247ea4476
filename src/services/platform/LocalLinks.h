#pragma once

#include "services/platform/LinkService.h"

/// Nobody makes links short here, and none opens the game.
class LocalLinks final : public LinkService {
public:
    void Shorten(const std::string& link, std::function<void(const Answer&)> callback) override { callback({link}); }
    std::optional<std::string> TakeOpenedLink() override { return std::nullopt; }
};
