#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

/// The first record whose field is exactly `wanted`, or null.
template<class Record>
const Record* FindBy(const std::vector<Record>& records, std::string Record::* field, std::string_view wanted) {
    const auto found = std::ranges::find(records, wanted, field);
    return found == records.end() ? nullptr : &*found;
}

/// The `Name` of each record.
template<class Records>
std::vector<std::string> NamesOf(const Records& records) {
    std::vector<std::string> names;
    for (const auto& record : records)
        names.push_back(record.Name);
    return names;
}
