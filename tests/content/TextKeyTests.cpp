/*
 * Looks for keys of texts in the source code and in the content's definitions and checks that each
 * one found has a text. There is no list of keys, so they are recognised by their form together
 * with where they stand or how they begin. A last test compares the numbered places for values,
 * such as "{0}", between the languages. The tests work on the real sources and content, so they
 * fail when a key is added without its text.
 */
#include "engine/assets/Content.h"
#include "engine/documents/Texts.h"
#include "support/EngineTest.h"

#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

namespace {

using TextKeys = EngineTest;

/// One that ends with "_" is only the beginning of keys.
bool LooksLikeAKey(std::string_view text) {
    // "UI_OK" passes; "UI_" does not, nor does a single letter or anything with a small letter or
    // a space.
    return text.size() > 1 && !text.ends_with('_') &&
           text.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_") == std::string_view::npos;
}

/// Wherever it stands, a word with such a beginning can only be the key of a text.
bool BeginsLikeAKey(std::string_view text) {
    // A sound, and a type of setting.
    if (text == "BUTTON_CLICK1" || text == "POPUP_NOT_IOS14")
        return false;
    return std::ranges::any_of(std::array{"UI_", "BUTTON_", "POPUP_", "TOOLTIP_", "ERRORPOPUP_"},
                               [&](const char* beginning) { return text.starts_with(beginning); });
}

// The results are views into the code that was passed in, which must outlive them.
std::vector<std::string_view> KeysInCode(std::string_view code) {
    std::vector<std::string_view> keys;
    // Each quote is tried as an opening one, the closing ones too, so quotes needn't be paired up.
    // What lies between two literals, such as a comma and a space, doesn't look like a key and
    // drops out.
    for (std::size_t open = code.find('"'); open != std::string_view::npos; open = code.find('"', open + 1)) {
        const std::string_view before = code.substr(0, open);
        // If no closing quote follows, the length becomes too large and substr cuts it to the rest
        // of the code.
        const std::string_view literal = code.substr(open + 1, code.find('"', open + 1) - open - 1);
        // Being asked for makes up for a missing beginning: "LAPS" counts directly after
        // Texts::Of( but not elsewhere, while "UI_LAPS" counts anywhere.
        const bool isAskedFor = before.ends_with("Texts::Of(") || before.ends_with("SetKey(");
        if (LooksLikeAKey(literal) && (isAskedFor || BeginsLikeAKey(literal)))
            keys.push_back(literal);
    }
    return keys;
}

bool HoldsKeys(std::string_view member) {
    // The shortened "ocalization" matches with a capital and a small first letter.
    return member == "key" || member == "title" || member == "header" || member == "content" ||
           member == "friendlyName" || member == "FriendlyName" || member == "description" ||
           member.contains("Translation") || member.contains("ocalization");
}

void CheckKeysIn(const Json& json, std::string_view member, const std::string& file) {
    if (json.IsText() && LooksLikeAKey(json.AsText()) && (HoldsKeys(member) || BeginsLikeAKey(json.AsText())))
        EXPECT_NE(Texts::Of(json.AsText()), "") << file << ": no text " << json.AsText();
    else if (json.IsList())
        std::ranges::for_each(json.Items(), [&](const Json& item) { CheckKeysIn(item, member, file); });
    else if (json.IsObject())
        for (const auto& [name, value] : json.Members())
            CheckKeysIn(value, name, file);
}

// A set, so that a language may change the order or repeat a place: "{0} of {1}" and "{1}: {0}"
// are equal. Just a single digit directly between braces is found.
std::set<char> PlacesIn(std::string_view text) {
    std::set<char> places;
    for (char digit = '0'; digit <= '9'; ++digit)
        if (text.contains(std::string{'{', digit, '}'}))
            places.insert(digit);
    return places;
}

TEST_F(TextKeys, ThatCodeNamesHaveTexts) {
    const auto sources = std::filesystem::canonical(Content::FolderBesideProgram()).parent_path() / "src";
    for (const auto& entry : std::filesystem::recursive_directory_iterator(sources)) {
        if (!entry.is_regular_file())
            continue;
        // Kept in a variable of its own, because the keys found are views into it.
        const std::string code = (std::ostringstream() << std::ifstream(entry.path()).rdbuf()).str();
        for (const std::string_view key : KeysInCode(code))
            EXPECT_NE(Texts::Of(key), "") << entry.path() << ": no text " << key;
    }
}

TEST_F(TextKeys, ThatDefinitionsNameHaveTexts) {
    // What lies under Backend/ is left out of this search.
    for (const std::string& path : Content::List("", Content::Depth::Below))
        if (path.ends_with(".json") && !path.starts_with("Backend/"))
            CheckKeysIn(Content::ReadJson(path), "", path);
}

TEST_F(TextKeys, HaveTheSamePlacesForValuesInEveryLanguage) {
    const Json english = Content::ReadJson("Texts/en.json");
    for (const std::string& path : Content::List("Texts")) {
        const Json table = Content::ReadJson(path);
        for (const auto& [key, text] : table.Members())
            EXPECT_EQ(PlacesIn(text.AsText()), PlacesIn(english.Get<std::string>(key))) << path << ": " << key;
    }
}

} // namespace
