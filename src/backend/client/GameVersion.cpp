#include "backend/client/GameVersion.h"

#include "engine/base/Strings.h"

#include <algorithm>

GameVersion GameVersion::Parse(std::string_view text) {
    const auto takeNumber = [&text] {
        const std::string_view number = text.substr(0, text.find('.'));
        text.remove_prefix(std::min(number.size() + 1, text.size()));
        return ParseNumber<int>(number).value_or(0);
    };
    const int first = takeNumber();
    const int second = takeNumber();
    return {{first, second}, takeNumber()};
}
