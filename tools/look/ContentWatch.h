#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>

/// Tells which files of the content have been saved since it last looked, and which use them.
class ContentWatch {
public:
    explicit ContentWatch(const std::filesystem::path& folder);

    /// The saved files and all that name them, as paths below the folder without their extension.
    std::set<std::string> TakeStale();

private:
    struct File {
        std::filesystem::file_time_type saved;
        std::string text;
    };

    /// The names of the files that have been saved since.
    std::set<std::string> Read();
    bool UsesOneOf(const File& file, const std::set<std::string>& names) const;

    std::filesystem::path folder;
    std::map<std::string, File> files;
};
