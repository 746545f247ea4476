#include "engine/transport/Headers.h"

#include "engine/base/Strings.h"

#include <algorithm>

Headers::Headers(std::initializer_list<Header> headers) : headers(headers) {}

const std::string* Headers::Find(std::string_view name) const {
    const auto found =
        std::ranges::find_if(headers, [&](const Header& header) { return EqualsIgnoringCase(header.name, name); });
    return found == headers.end() ? nullptr : &found->value;
}

std::string Headers::Get(std::string_view name) const {
    const std::string* value = Find(name);
    return value ? *value : "";
}

void Headers::Set(std::string name, std::string value) {
    Remove(name);
    headers.push_back({std::move(name), std::move(value)});
}

void Headers::SetIfMissing(std::string name, std::string value) {
    if (!Find(name))
        headers.push_back({std::move(name), std::move(value)});
}

void Headers::Remove(std::string_view name) {
    std::erase_if(headers, [&](const Header& header) { return EqualsIgnoringCase(header.name, name); });
}

void Headers::AddLine(std::string_view line) {
    if (const size_t colon = line.find(':'); colon != line.npos)
        SetIfMissing(std::string(Trim(line.substr(0, colon))), std::string(Trim(line.substr(colon + 1))));
}
