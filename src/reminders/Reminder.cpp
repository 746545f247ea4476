/*
 * Turns reminders into JSON text and back; Write and Read must agree on the six keys.
 */
#include "reminders/Reminder.h"

#include <nlohmann/json.hpp>

using Document = nlohmann::json;

std::string Reminder::Write(const std::vector<Reminder>& reminders) {
    Document list = Document::array();
    for (const Reminder& each : reminders)
        list.push_back({{"id", each.id},
                        {"title", each.title},
                        {"body", each.body},
                        {"smallIcon", each.smallIcon},
                        {"largeIcon", each.largeIcon},
                        {"due", each.due}});
    // Text that isn't valid UTF-8 gets replacement characters here, where dump would throw by
    // default.
    return list.dump(1, ' ', false, Document::error_handler_t::replace) + "\n";
}

std::vector<Reminder> Reminder::Read(std::string_view text) try {
    std::vector<Reminder> reminders;
    for (const Document& each : Document::parse(text))
        reminders.push_back({each.at("id"), each.at("title"), each.at("body"), each.at("smallIcon"),
                             each.at("largeIcon"), each.at("due")});
    return reminders;
} catch (const Document::exception&) {
    // Broken JSON, a missing key or a wrong type in a single entry gives up the whole list,
    // including entries already read.
    return {};
}
