#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>

class ServerWorld;
struct Account;

/// How the test of all screens gets to one that needs more than being opened by its name.
struct ScreenSample {
    /// Runs on the home screen, once for each language.
    std::function<void()> open = {};
    /// Shapes the player before the login.
    std::function<void(Account&)> player = {};
    /// Puts scores and other players on the server, after the login.
    std::function<void(ServerWorld&, int player)> world = {};
};

/// By the name of a template in MenuStates or Popups. Any other name is one more view, such as "GARAGE_Locked".
using SamplesByName = std::map<std::string, ScreenSample>;

const SamplesByName& ScreenSamples();

/// All templates of screens, popups and sheets, and all samples. No engine has to run.
std::set<std::string> NamesOfScreens();
