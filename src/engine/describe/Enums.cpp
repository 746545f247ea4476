#include "engine/describe/Enums.h"

#include "engine/base/Strings.h"

// The spelling ends like this: "[Values = <(Gear)-1, Gear::LOW, Gear::HIGH, (Gear)2, ...>]".
EnumNames::EnumNames(std::string_view spelling) {
    spelling.remove_prefix(spelling.find('<') + 1);
    spelling.remove_suffix(spelling.size() - spelling.rfind('>'));
    int value = first;
    for (const std::string_view spelled : Split(spelling, ',')) {
        const std::string_view last = Trim(spelled.substr(spelled.find_last_of(":)") + 1));
        const bool isNumber = last.find_first_not_of("-0123456789") == std::string_view::npos;
        if (!isNumber)
            entries.push_back({std::string(last), value});
        ++value;
    }
}

std::string EnumNames::NameOf(long long value) const {
    for (const Entry& entry : entries)
        if (entry.value == value)
            return entry.name;
    return std::to_string(value);
}

std::optional<int> EnumNames::ValueOf(std::string_view name) const {
    for (const Entry& entry : entries)
        if (entry.name == name)
            return entry.value;
    for (const Entry& entry : entries)
        if (EqualsIgnoringCase(entry.name, name))
            return entry.value;
    return {};
}
