#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <vector>

/// Stars out the words of its list in what players write, in any letter case.
class CheckBadWords : public Component {
public:
    static void Describe(Description<CheckBadWords>& d);

    std::string CensorBadWord(std::string text) const;

    std::vector<std::string> badWords;
};
