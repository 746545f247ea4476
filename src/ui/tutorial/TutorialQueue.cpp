/*
 * Keeps the queue as a JSON list of texts under one settings key. Nothing is cached: each call
 * reads the stored text anew, and Add and Remove write the whole list back and save at once, even
 * if it is unchanged.
 */
#include "ui/tutorial/TutorialQueue.h"

#include "engine/base/Log.h"
#include "engine/documents/Json.h"
#include "engine/documents/Settings.h"

#include <algorithm>

namespace {

constexpr std::string_view tutorialQueueKey = "tutorial_queue";

void StoreQueue(const std::vector<std::string>& ids) {
    Settings::Set(tutorialQueueKey, Json::List({ids.begin(), ids.end()}).Text(Json::Layout::Indented));
    Settings::Save();
}

} // namespace

std::vector<std::string> TutorialQueue::Entries() {
    const std::string text = Settings::Text(tutorialQueueKey);
    const std::optional<Json> stored = text.empty() ? std::nullopt : Json::Parse(text, tutorialQueueKey);
    std::vector<std::string> ids;
    // Items that aren't texts are passed over, and the next Add or Remove stores the list without
    // them.
    if (stored && stored->IsList())
        for (const Json& item : stored->Items())
            if (item.IsText())
                ids.push_back(item.As<std::string>());
    return ids;
}

void TutorialQueue::Add(const std::string& id) {
    std::vector<std::string> ids = Entries();
    // An id that is already queued keeps its earlier place.
    if (std::ranges::count(ids, id) > 0)
        Log::Info("queuing a duplicate");
    else
        ids.push_back(id);
    StoreQueue(ids);
}

void TutorialQueue::Remove(const std::string& id) {
    std::vector<std::string> ids = Entries();
    std::erase(ids, id);
    StoreQueue(ids);
}
