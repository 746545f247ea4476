#pragma once

#include <map>
#include <string>
#include <vector>

/// The ids of one kind of thing that the player owns, and which of them are still new. The new ones are stored in the
/// settings, joined by "|".
class OwnedItems {
public:
    using Ids = std::vector<std::string>;

    explicit OwnedItems(std::string settingsKey) : settingsKey(std::move(settingsKey)) {}

    /// Begins anew with these. New are those that are stored as such.
    void Load(const Ids& owned);
    /// Those that it didn't know become new.
    void Add(const Ids& owned);
    /// Tells whether it was new.
    bool MarkSeen(const std::string& id);
    void MarkAllSeen();

    bool IsNew(const std::string& id) const;
    Ids NewIds() const;

private:
    void Store() const;

    std::string settingsKey;
    std::map<std::string, bool> isNewById;
};
