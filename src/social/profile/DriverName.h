#pragma once

#include <functional>
#include <string>

/// Asks the player for the name that the other racers see: on the podium of the very first race, or at home where an
/// account has begun past it.
class DriverName {
public:
    /// The server tells with each login whether the account has still to get one, and so does a failure to save it.
    static inline bool isWanted = false;

    /// Whoever leaves `offered` as it stands has chosen none. `show` gets the name that is being saved, and the old one
    /// again if the server refuses it.
    static void Ask(const std::string& offered, std::function<void(const std::string&)> show,
                    std::function<void()> onClose);
};
