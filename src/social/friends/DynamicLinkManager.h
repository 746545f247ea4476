#pragma once

#include <functional>
#include <string>

/// Makes the link by which others become the player's friends. It carries a code that only the backend can read.
class DynamicLinkManager {
public:
    /// Without a web host a link would lead nowhere.
    static bool CanShare();
    /// Puts the link on the clipboard, for the player to paste where friends will read it.
    static void ShareDynamicLink();
    /// Gives the player's code, or nothing if the backend doesn't answer.
    static void GetLink(std::function<void(std::string scrambledId)> callback);

private:
    static void CreateLink(const std::string& scrambledId);
    static void OnLinkGenerated(const std::string& link);

    static inline bool creatingLink = false;
};
