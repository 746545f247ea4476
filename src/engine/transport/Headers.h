#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

/// HTTP headers in their order, one value a name. Names are compared without regard to case.
class Headers {
public:
    struct Header {
        std::string name;
        std::string value;
    };

    Headers() = default;
    Headers(std::initializer_list<Header> headers);

    /// Null when there is no such header.
    const std::string* Find(std::string_view name) const;
    std::string Get(std::string_view name) const;
    void Set(std::string name, std::string value);
    void SetIfMissing(std::string name, std::string value);
    void Remove(std::string_view name);
    /// Takes in a line "Name: value" as it came over the wire. Of a repeated name the first value counts.
    void AddLine(std::string_view line);

    auto begin() const { return headers.begin(); }
    auto end() const { return headers.end(); }

private:
    std::vector<Header> headers;
};
