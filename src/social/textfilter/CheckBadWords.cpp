#include "social/textfilter/CheckBadWords.h"

#include "engine/base/Strings.h"
#include "engine/describe/Description.h"

void CheckBadWords::Describe(Description<CheckBadWords>& d) {
    d.Field("badWords", &CheckBadWords::badWords);
}

std::string CheckBadWords::CensorBadWord(std::string text) const {
    for (const std::string& word : badWords)
        for (std::size_t at = 0; at + word.size() <= text.size(); ++at)
            if (EqualsIgnoringCase(std::string_view(text).substr(at, word.size()), word))
                text.replace(at, word.size(), word.size(), '*');
    return text;
}
