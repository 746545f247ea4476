#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <string>

class TextInput;

/// Stars out bad words in what players write, also where they are disguised by digits, signs, accents or blanks.
/// Angle brackets, emoji and line separators are taken out of what it checks.
class CheckBadWords : public Component {
public:
    static void Describe(Description<CheckBadWords>& d);

    /// A word that shows only without the blanks costs the whole text.
    std::string CensorBadWord(const std::string& text, bool& containedBadWord) const;
    std::string CensorBadWord(const std::string& text) const;
    /// Makes the text of `input` the player's name, unless it holds a bad word.
    void OnChange();

    /// The backend hasn't taken the name.
    Event<> refused;
    Ref<TextInput> input;
    /// Only longer words and texts are checked.
    int minimumWordLength = 1;

private:
    bool IsLongEnough(std::string_view text) const;
    /// Sets the flag for a bad word, and otherwise leaves it.
    std::string CheckWord(std::string_view word, bool& containedBadWord) const;
};
