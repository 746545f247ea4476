/*
 * Turns the command line into an Options value, or into one sentence about the first thing that is
 * wrong. A table holds each option's name, value, help text and a function that stores the value;
 * both Parse and Help read it, so the two can't drift apart. Such a function rejects a value by
 * throwing std::invalid_argument with a description of what it wanted, and Parse builds the
 * sentence around that. Rules that join several options are checked after the loop, so the order
 * on the command line doesn't matter to them.
 */
#include "app/Options.h"

#include "engine/base/Strings.h"
#include "engine/describe/Enums.h"
#include "engine/documents/Settings.h"
#include "net/servers/Hosts.h"
#include "race/core/RaceRequest.h"

#include <fmt/core.h>

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

namespace {

using Value = std::string_view;

// Both limits are allowed values. The exception's text is the middle of a sentence: \"--bots -1\"
// gives \"--bots needs a number from 0 to ...\".
template<class Number>
Number NumberWithin(Value text, Number least, Number most) {
    const std::optional<Number> number = ParseNumber<Number>(text);
    // An empty optional compares as less than any number, so text that isn't a number fails here
    // too. The negated form also turns away NaN, for which both comparisons are false.
    if (!(number >= least && number <= most))
        throw std::invalid_argument(fmt::format("a number from {} to {}", least, most));
    return *number;
}

void SetPicture(ProgramOptions& program, Presentation presentation, Value size) {
    constexpr int smallest = 16, largest = 8192;
    const std::size_t cross = size.find('x');
    if (cross == Value::npos)
        throw std::invalid_argument("a size such as 1280x720");
    program.presentation = presentation;
    // For \"1280x720\" the cross is at 4: the four characters before it give the width 1280, and
    // those after it the height 720.
    program.width = NumberWithin(size.substr(0, cross), smallest, largest);
    program.height = NumberWithin(size.substr(cross + 1), smallest, largest);
}

void SetDriver(Options& options, Value driver) {
    if (driver != "computer" && driver != "player")
        throw std::invalid_argument("\"computer\" or \"player\"");
    options.computerDrives = driver == "computer";
}

void SetServer(Options& options, Value address) {
    // The last colon counts, so a host may contain colons itself. In \"localhost:5000\" it is at
    // 9, which leaves \"localhost\" as the host and 5000 as the port.
    const std::size_t colon = address.rfind(':');
    const std::optional<int> port = colon == Value::npos ? std::nullopt : Hosts::ParsePort(address.substr(colon + 1));
    // A colon at 0 means an empty host. That has to be refused, because an empty serverHost stands
    // for a game without a server.
    if (colon == 0 || !port)
        throw std::invalid_argument("an address such as 127.0.0.1:5000");
    options.serverHost = address.substr(0, colon);
    options.serverPort = *port;
}

struct Option {
    std::string_view name;
    /// Empty for an option without a value.
    std::string_view valueName;
    std::string_view meaning;
    // A plain function pointer, so the lambdas in the table can't capture anything; all they
    // change is the Options they are given.
    void (*apply)(Options& options, Value value);
};

// clang-format off
constexpr Option knownOptions[] = {
    {"--window", "WxH", "a window of this size (the default where there is a display)",
     [](Options& o, Value v) { SetPicture(o.program, Presentation::Window, v); }},
    {"--offscreen", "WxH", "drawn without a display",
     [](Options& o, Value v) { SetPicture(o.program, Presentation::Offscreen, v); }},
    {"--unseen", "", "nothing is drawn",
     [](Options& o, Value) { o.program.presentation = Presentation::Unseen; }},
    {"--scene", "NAME", "start in this scene", [](Options& o, Value v) { o.scene = v; }},
    {"--race", "TYPE", "start in a race of this kind: SINGLE_PLAYER, MULTIPLAYER ...", [](Options& o, Value v) { o.race = v; }},
    {"--track", "ID", "the race's track", [](Options& o, Value v) { o.track = v; }},
    {"--laps", "N", "the race's laps", [](Options& o, Value v) { o.laps = NumberWithin(v, 1, RaceRequest::mostLaps); }},
    {"--bots", "N", "the race's computer drivers", [](Options& o, Value v) { o.bots = NumberWithin(v, 0, RaceRequest::mostBots); }},
    {"--level", "N", "with --race CAREER: the level, counted from 0 through all cups",
     [](Options& o, Value v) { o.level = NumberWithin(v, 0, INT32_MAX); }},
    {"--drive", "WHO", "\"computer\" lets a computer driver take the player's kart", SetDriver},
    {"--developer", "", "what is not for players: aids behind F3, and the options that need it",
     [](Options& o, Value) { o.program.isForDevelopers = true; }},
    {"--weapon-panel", "", "with --developer: buttons in the race that give the player any weapon", [](Options& o, Value) { o.showsWeaponPanel = true; }},
    {"--seed", "N", "fixed random numbers",
     [](Options& o, Value v) { o.program.seed = NumberWithin<std::uint64_t>(v, 0, UINT64_MAX); }},
    {"--step", "SECONDS", "a fixed time for each frame, as fast as the machine can",
     [](Options& o, Value v) { o.program.step = NumberWithin(v, 0.0001, 10.0); }},
    {"--frames", "N", "end after so many frames", [](Options& o, Value v) { o.frames = NumberWithin(v, 1, INT32_MAX); }},
    {"--script", "FILE", "inputs by time; without a window or --frames the program ends with it", [](Options& o, Value v) { o.script = v; }},
    {"--picture", "FILE", "at the end, the last frame as PNG", [](Options& o, Value v) { o.picture = v; }},
    {"--sound", "FILE", "at the end, all that was heard as WAV", [](Options& o, Value v) { o.sound = v; }},
    {"--report", "FILE", "at the end, a report as JSON", [](Options& o, Value v) { o.report = v; }},
    {"--log", "", "print the whole log, with time and frame", [](Options& o, Value) { o.printsLog = true; }},
    {"--data", "DIR", "where settings are stored", [](Options& o, Value v) { o.program.dataFolder = v; }},
    {"--server", "HOST:PORT", "the services to talk to", SetServer},
    {"--secret", "TEXT", "what a friend's --host has printed", [](Options& o, Value v) { o.secret = v; }},
    {"--opened-from", "ID", "the reminder that was clicked to start the game", [](Options& o, Value v) { o.openedFrom = NumberWithin(v, 0, INT32_MAX); }},
    {"--help", "", "this list", [](Options& o, Value) { o.wantsHelp = true; }},
};
// clang-format on

std::string Environment(const char* name) {
    // getenv gives null for a variable that isn't set, and a std::string can't be made from null.
    // Unset and empty look the same to the caller.
    const char* value = std::getenv(name);
    return value ? value : "";
}

bool HasDisplay() {
    return !Environment("DISPLAY").empty() || !Environment("WAYLAND_DISPLAY").empty();
}

} // namespace

std::expected<Options, std::string> Options::Parse(std::span<const std::string_view> arguments) {
    Options options;
    // Set before the loop, so that --offscreen and --unseen can replace it. Of several such
    // options the last one wins.
    options.program.presentation = Presentation::Window;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        // The whole argument has to match: \"--laps=3\" is unknown, \"--laps 3\" is right.
        const Option* option = std::ranges::find(knownOptions, arguments[i], &Option::name);
        if (option == std::end(knownOptions))
            return std::unexpected(fmt::format("there is no option {}", arguments[i]));
        // The index moves on only for an option that takes a value. With \"--laps 3\" it goes from
        // 0 to 1 and apply gets \"3\"; with \"--laps\" alone it reaches the size 1, and the error
        // names the missing N. The next argument is taken whatever it looks like, even if it
        // begins with dashes.
        if (!option->valueName.empty() && ++i == arguments.size())
            return std::unexpected(fmt::format("{} needs {}", option->name, option->valueName));
        try {
            // An option without a value gets its own name here, which its function ignores.
            option->apply(options, arguments[i]);
        } catch (const std::invalid_argument& wanted) {
            return std::unexpected(fmt::format("{} needs {}, not \"{}\"", option->name, wanted.what(), arguments[i]));
        }
    }

    const Presentation presentation = options.program.presentation;
    if (presentation == Presentation::Window && !options.sound.empty())
        return std::unexpected("--sound takes the sound card's place: use --offscreen WxH or --unseen");
    // Help is let through, so that it can be read on a machine without a display.
    if (presentation == Presentation::Window && !HasDisplay() && !options.wantsHelp)
        return std::unexpected("there is no display for a window: use --offscreen WxH or --unseen");
    if (presentation == Presentation::Unseen && !options.picture.empty())
        return std::unexpected("--picture needs something drawn: use --offscreen WxH in place of --unseen");
    if (options.showsWeaponPanel && !options.program.isForDevelopers)
        return std::unexpected("--weapon-panel needs --developer");
    // An online race goes by the server's clock, however long the frames take.
    if (ParseEnum<GameType>(options.race) == GameType::MULTIPLAYER)
        options.program.step.reset();
    // A run without a window is a test or a look at something: it must not depend on, or change, what a player keeps.
    if (presentation == Presentation::Window && options.program.dataFolder.empty())
        options.program.dataFolder = Settings::UserFolder();
    return options;
}

std::string Options::Help() {
    std::string help = "Usage: vantor [options]\n";
    // Name and value are joined first and then padded to 20 characters, so the meanings line up:
    // \"--laps N\" has 8 and gets 12 spaces.
    for (const Option& option : knownOptions)
        help += fmt::format("  {:<20}{}\n", fmt::format("{} {}", option.name, option.valueName), option.meaning);
    return help;
}
