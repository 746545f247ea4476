#include "localserver/web/RouteTable.h"

#include "engine/base/Strings.h"
#include "engine/documents/Codes.h"

#include <algorithm>

namespace {

constexpr std::string_view noSuchRequest = "There is no such request";

std::vector<std::string_view> SegmentsOf(std::string_view path) {
    path = path.substr(0, path.find('?'));
    if (path.ends_with('/'))
        path.remove_suffix(1);
    return Split(path, '/');
}

bool IsArgument(std::string_view segment) {
    return segment.starts_with('{');
}

bool Fits(std::string_view wanted, std::string_view given) {
    return IsArgument(wanted) || wanted == given;
}

bool GoesBefore(const RouteTable::Route& a, const RouteTable::Route& b) {
    return std::ranges::lexicographical_compare(a.segments, b.segments, {}, IsArgument, IsArgument);
}

} // namespace

RouteTable::Match RouteTable::Find(std::string_view method, std::string_view path) const {
    const std::vector<std::string_view> given = SegmentsOf(path);
    const auto route = std::ranges::find_if(routes, [&](const Route& each) {
        return each.method == method && std::ranges::equal(each.segments, given, Fits);
    });
    Require(route != routes.end(), noSuchRequest, Refusal::Status::NotFound);

    Match match{&*route};
    for (size_t i = 0; i < given.size(); ++i) {
        if (!IsArgument(route->segments[i]))
            continue;
        const std::optional<std::string> argument = Codes::PercentDecode(given[i]);
        Require(argument.has_value(), noSuchRequest, Refusal::Status::NotFound);
        match.arguments.push_back(*argument);
    }
    return match;
}

int RouteTable::NumberIn(const std::string& argument) {
    const std::optional<int> number = ParseNumber<int>(argument);
    Require(number.has_value(), noSuchRequest, Refusal::Status::NotFound);
    return *number;
}

RouteTable::Route& RouteTable::Insert(Route route, std::string_view pattern, size_t parameterCount) {
    for (const std::string_view segment : SegmentsOf(pattern))
        route.segments.emplace_back(segment);
    if (std::cmp_not_equal(std::ranges::count_if(route.segments, IsArgument), parameterCount))
        throw std::logic_error(std::string(pattern) + " and its handler differ in their arguments");
    const auto place = std::ranges::upper_bound(routes, route, GoesBefore);
    return *routes.insert(place, std::move(route));
}
