#include "look/ContentWatch.h"

#include "engine/base/Files.h"

#include <algorithm>

ContentWatch::ContentWatch(const std::filesystem::path& folder) : folder(std::filesystem::canonical(folder)) {
    Read();
}

std::set<std::string> ContentWatch::Read() {
    std::set<std::string> saved;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".json")
            continue;
        const std::string name = std::filesystem::relative(entry.path(), folder).replace_extension();
        File& file = files[name];
        if (std::exchange(file.saved, entry.last_write_time()) == entry.last_write_time())
            continue;
        file.text = Files::ReadText(entry.path()).value_or("");
        saved.insert(name);
    }
    return saved;
}

bool ContentWatch::UsesOneOf(const File& file, const std::set<std::string>& names) const {
    return std::ranges::any_of(names, [&](const std::string& name) { return file.text.contains(name + '"'); });
}

std::set<std::string> ContentWatch::TakeStale() {
    std::set<std::string> stale = Read();
    for (std::size_t known = 0; known != stale.size();) {
        known = stale.size();
        for (const auto& [name, file] : files)
            if (UsesOneOf(file, stale))
                stale.insert(name);
    }
    return stale;
}
