#include "ui/marks/OwnedItems.h"

#include "core/Extensions.h"
#include "engine/base/Strings.h"
#include "engine/documents/Settings.h"

#include <algorithm>

void OwnedItems::Load(const Ids& owned) {
    const std::string stored = Settings::Text(settingsKey);
    const std::vector<std::string_view> newIds = Split(stored, '|');
    isNewById.clear();
    for (const std::string& id : owned)
        isNewById[id] = std::ranges::count(newIds, id) > 0;
}

void OwnedItems::Add(const Ids& owned) {
    for (const std::string& id : owned)
        isNewById.try_emplace(id, true);
    Store();
}

bool OwnedItems::MarkSeen(const std::string& id) {
    if (!IsNew(id))
        return false;
    isNewById[id] = false;
    Store();
    return true;
}

void OwnedItems::MarkAllSeen() {
    for (auto& [id, isNew] : isNewById)
        isNew = false;
    Store();
}

bool OwnedItems::IsNew(const std::string& id) const {
    const auto item = isNewById.find(id);
    return item != isNewById.end() && item->second;
}

OwnedItems::Ids OwnedItems::NewIds() const {
    Ids ids;
    for (const auto& [id, isNew] : isNewById)
        if (isNew)
            ids.push_back(id);
    return ids;
}

void OwnedItems::Store() const {
    Settings::Set(settingsKey, Extensions::Join(NewIds(), "|"));
}
