#pragma once

#include "engine/base/Descriptor.h"

#include <filesystem>
#include <optional>

/// The right to remind the player while the game is closed: one program has it for each data folder, as long as it
/// runs and keeps this.
class Waiting {
public:
    /// Empty if another program has it.
    static std::optional<Waiting> Begin(const std::filesystem::path& dataFolder);
    /// Ends the program that has it.
    static void End(const std::filesystem::path& dataFolder);

private:
    explicit Waiting(Descriptor file) : file(std::move(file)) {}

    Descriptor file;
};
