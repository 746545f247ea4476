#pragma once

#include "engine/program/Program.h"

#include <expected>
#include <span>

/// What the command line asks for. The README lists the options.
struct Options {
    ProgramOptions program;
    std::string scene;
    std::optional<int> frames;
    std::string script;
    std::string picture;
    std::string sound;
    std::string report;
    /// Empty for a game without a server.
    std::string serverHost;
    int serverPort = 0;
    std::string secret;

    /// The kind of race to start in; empty for none.
    std::string race;
    std::string track;
    std::optional<int> laps;
    std::optional<int> bots;
    /// Of the career, counted from 0 through all cups.
    std::optional<int> level;
    bool computerDrives = false;
    bool showsWeaponPanel = false;

    bool printsLog = false;
    /// The reminder whose click has started the game.
    std::optional<int> openedFrom;

    bool wantsHelp = false;

    /// The options, or a sentence that says what is wrong with them.
    static std::expected<Options, std::string> Parse(std::span<const std::string_view> arguments);
    static std::string Help();
};
