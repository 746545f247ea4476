#pragma once

#include "engine/assets/Asset.h"

#include <string_view>
#include <vector>

/// The game's list of bad words, in lower case. They are found in any letter case.
class WordMatcher : public Asset {
public:
    static void Describe(Description<WordMatcher>& d);
    static Ref<WordMatcher> Load();

    bool ContainsBadWord(std::string_view text) const { return Mask(text) != text; }
    /// Stars out each bad word where it stands.
    std::string Mask(std::string_view text) const;

private:
    /// Bad wherever they stand.
    std::vector<std::string> anywhere;
    /// Bad only with no letter beside them, since harmless words hold them, or harmless neighbours make them.
    std::vector<std::string> alone;
};
