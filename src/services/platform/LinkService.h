#pragma once

#include <functional>
#include <optional>
#include <string>

/// Makes links to the game short, and knows which one has opened it.
class LinkService {
public:
    struct Answer {
        std::string link;
        /// Why there is no short link. Empty if there is one.
        std::string error;
    };

    virtual ~LinkService() = default;

    virtual void Shorten(const std::string& link, std::function<void(const Answer&)> callback) = 0;
    /// Told once.
    virtual std::optional<std::string> TakeOpenedLink() = 0;
};
