/*
 * Censors text by reducing it to bare letters and asking `WordMatcher` about them. `CensorBadWord`
 * tries each word first and then the text as a whole, and both go through `CheckWord`, which reads
 * disguising signs in two ways. `OnChange` uses this for the player's name: a bad one is replaced
 * by the current name, and a new acceptable one goes to the backend, whose refusal raises
 * `refused`.
 */
#include "social/textfilter/CheckBadWords.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/documents/Unicode.h"
#include "engine/interface/controls/TextInput.h"
#include "social/textfilter/WordMatcher.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

// Each sign stands for the letter below it.
constexpr std::u32string_view leetSigns = U"4@^8©¢€3£ƒ69#1|0₽2®$5§7+†¥";
constexpr std::u32string_view leetWords = U"aaabcceeefgghiioprrsssttty";
// The two are paired by index, so a new sign needs its letter at the same place in the other.
static_assert(leetSigns.size() == leetWords.size());

// Gives one of two readings: "h3llo" becomes "hllo" if signs are removed, and "hello" if they are
// read as letters.
std::string HandleLeetSpeak(std::string_view text, bool removeSigns) {
    std::u32string plain;
    for (const char32_t character : Texts::ToCodePoints(text)) {
        const size_t sign = leetSigns.find(character);
        if (sign == leetSigns.npos)
            plain += character;
        else if (!removeSigns)
            plain += leetWords[sign];
    }
    return Texts::ToUtf8(plain);
}

std::string FilterBadSymbols(std::string_view text) {
    std::u32string kept = Texts::ToCodePoints(text);
    std::erase_if(kept,
                  [](char32_t each) { return each == U'<' || each == U'>' || each == U'\u2028' || each > 0xFFFF; });
    return Texts::ToUtf8(kept);
}

/// Leaves the letters, without their accents. No digit or sign that counts is left after `HandleLeetSpeak`.
std::string NormalizeAndRemoveSpecialChars(std::string_view text) {
    // Decomposing splits "é" into "e" and a mark of its own. The next line works byte by byte,
    // which is sound in UTF-8 because no byte of a character beyond ASCII looks like a letter.
    std::string letters = Texts::Decomposed(text);
    std::erase_if(letters, [](char each) { return (each < 'a' || each > 'z') && (each < 'A' || each > 'Z'); });
    return letters;
}

} // namespace

void CheckBadWords::Describe(Description<CheckBadWords>& d) {
    d.Field("input", &CheckBadWords::input);
    d.Field("minimumWordLength", &CheckBadWords::minimumWordLength);
    d.Method("OnChange", &CheckBadWords::OnChange);
}

std::string CheckBadWords::CensorBadWord(const std::string& text) const {
    bool containedBadWord = false;
    return CensorBadWord(text, containedBadWord);
}

std::string CheckBadWords::CensorBadWord(const std::string& text, bool& containedBadWord) const {
    containedBadWord = false;
    if (!IsLongEnough(text))
        return text;
    std::string joined;
    for (const std::string_view word : Split(text, ' '))
        joined += (IsLongEnough(word) ? CheckWord(word, containedBadWord) : std::string(word)) + ' ';
    // The loop puts a blank after each word, also after the last.
    joined.pop_back();
    // If no single word was bad, the whole text is tried, where normalizing drops the blanks: "h e
    // l l o" is checked as "hello".
    return containedBadWord ? joined : CheckWord(text, containedBadWord);
}

bool CheckBadWords::IsLongEnough(std::string_view text) const {
    // Strictly longer: with the default of 1, a single letter passes and two letters are checked.
    return Texts::Length(text) > minimumWordLength;
}

std::string CheckBadWords::CheckWord(std::string_view word, bool& containedBadWord) const {
    const Ref<WordMatcher> matcher = WordMatcher::Load();
    const std::string filtered = FilterBadSymbols(word);
    for (const bool removeSigns : {true, false}) {
        // Only letters are left here, so a listed word that must stand alone matches only if it is
        // the whole candidate.
        const std::string candidate = NormalizeAndRemoveSpecialChars(HandleLeetSpeak(word, removeSigns));
        if (IsLongEnough(candidate) && matcher->ContainsBadWord(candidate)) {
            containedBadWord = true;
            // One star for each character that would have been shown: "<abc>" gives three.
            return std::string(Texts::Length(filtered), '*');
        }
    }
    return filtered;
}

void CheckBadWords::OnChange() {
    constexpr float toolTipSeconds = 3;
    const std::string current = User::Me()->Username;
    bool isBad = false;
    std::string name = CensorBadWord(input->GetText(), isBad);
    if (isBad) {
        ToolTipManager::Instance()->OpenToolTip(
            Texts::Format(Texts::Of("TOOLTIP_BAD_NAME"), FilterBadSymbols(input->GetText())), toolTipSeconds);
        return input->SetText(current);
    }
    // A name of nothing but blanks falls back to the current one, which the comparison below then
    // keeps from being sent.
    if (Trim(name).empty())
        name = current;
    Log::Info("Change username to " + name);
    input->SetText(name);
    if (name == current)
        return;
    Backend::Instance()->UpdateUsername(name, [self = Ref(this)](const HttpRequest& reply) {
        // Only a final refusal matters, and only while this component still exists.
        if (!self || reply.IsResendPending || reply.IsSuccess())
            return;
        if (const Ref<ToolTipManager>& toolTips = ToolTipManager::Instance())
            toolTips->OpenToolTip(Texts::Of("ERRORPOPUP_NAME_REFUSED"));
        self->refused.Raise();
    });
}
