/*
 * Checks JSON deltas, the text patches inside them and the common subsequence search. Fixed cases
 * pin the exact form that is exchanged, including the order of entries and the positions in hunks.
 * Random documents and texts then go through making and applying, and must come out equal to the
 * target. Seeds are fixed numbers, so a failing round can be repeated. Further cases demand that
 * deltas and patches which don't fit are refused.
 */
#include "engine/base/Random.h"
#include "engine/documents/CommonSubsequence.h"
#include "engine/documents/Delta.h"
#include "engine/documents/TextPatch.h"

#include <gtest/gtest.h>

namespace {

const std::string letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";

Json Parsed(std::string_view text) {
    return Json::ParseOrThrow(text);
}

/// Few different pieces, so that texts repeat themselves and contexts are ambiguous.
std::string RandomText(Random& random, int longest) {
    const char* pieces[] = {"a", "a", "b", " ", "%", "\n", "+", "@@ -", "я", "車", "😀", "😁"};
    std::string text;
    // The upper bound of Int is exclusive; otherwise this index could run past the array.
    for (int count = random.Int(0, longest); count > 0; --count)
        text += pieces[random.Int(0, std::size(pieces))];
    return text;
}

// Gives a leaf for kinds 0 to 4, a list for 5 and 6 and an object for 7 and 8. At depth 0 the
// bound is 5, so only leaves remain and the recursion ends.
Json RandomValue(Random& random, int depth) {
    // "_t", "0" and "_1" are also names that a list's delta uses. An object with such members must
    // still not be mistaken for one.
    const char* names[] = {"a", "b", "c", "_t", "0", "_1"};
    const int kind = random.Int(0, depth > 0 ? 9 : 5);
    const Json leaves[] = {Json(), random.Int(0, 3), 0.5, "a", RandomText(random, 90)};
    if (kind < 5)
        return leaves[kind];
    Json value = kind < 7 ? Json::List() : Json::Object();
    for (int count = random.Int(0, 6); count > 0; --count) {
        if (value.IsList())
            value.Append(RandomValue(random, depth - 1));
        else
            value.Set(names[random.Int(0, std::size(names))], RandomValue(random, depth - 1));
    }
    return value;
}

// Makes a related document, so that the delta has common parts to find. One value in eight is
// replaced outright; otherwise texts, lists and the members of objects change in part, and other
// leaves stay as they are.
Json Edited(Random& random, Json value) {
    if (random.Int(0, 8) == 0)
        return RandomValue(random, 2);
    if (value.IsText()) {
        std::string text = value.AsText();
        // The jump of 30 leaves longer unchanged stretches between the edits, so that a patch can
        // get several hunks.
        for (size_t at = text.find('b'); at != text.npos; at = text.find('b', at + 30))
            text.replace(at, 1, RandomText(random, 4));
        return text;
    }
    if (value.IsList()) {
        std::erase_if(value.Items(), [&](const Json&) { return random.Int(0, 5) == 0; });
        // The bound is size + 1 because inserting behind the last item is allowed, and it also
        // keeps an empty list valid.
        value.Items().insert(value.Items().begin() + random.Int(0, int(value.Size()) + 1), RandomValue(random, 1));
    }
    if (value.IsObject())
        for (JsonMember& member : value.Members())
            member.value = Edited(random, member.value);
    return value;
}

} // namespace

TEST(Delta, HasTheFormThatPeersExpect) {
    const std::string fifty(50, 'x');
    // One entry in brackets adds, two replace, and a value followed by 0,0 removes. In lists a
    // plain number is a place in the new list, one with an underscore a place in the old: "_1"
    // takes out the 2, "0" and "4" put in 0 and 5. Fifty characters are replaced whole; the 52
    // letters get a text patch, marked 0,2.
    const struct {
        std::string from, to, delta;
    } cases[] = {
        {R"({"a":1,"b":[1]})", R"({"b":[1],"a":1})", "null"},
        {R"({"a":1,"b":2})", R"({"a":null,"c":{}})", R"({"a":[1,null],"b":[2,0,0],"c":[{}]})"},
        {R"({"a":{"b":1,"c":1}})", R"({"a":{"b":2,"c":1}})", R"({"a":{"b":[1,2]}})"},
        {"[1,2,3,4]", "[0,1,3,4,5]", R"({"_t":"a","0":[0],"_1":[2,0,0],"4":[5]})"},
        {'"' + fifty + '"', R"("y")", "[\"" + fifty + R"(","y"])"},
        {'"' + letters + '"', '"' + letters.substr(0, 51) + "!\"", R"(["@@ -48,5 +48,5 @@\n VWXY\n-Z\n+!\n",0,2])"},
    };
    for (const auto& [from, to, delta] : cases)
        EXPECT_EQ(Diff(Parsed(from), Parsed(to)).Text(), delta);
}

TEST(Delta, RandomDocumentsSurviveTheWayOverTheWire) {
    Random random(7);
    for (int round = 0; round < 4000; ++round) {
        const Json from = RandomValue(random, 3);
        const Json to = Edited(random, from);
        // The delta passes through text and is parsed again, so anything lost in writing would
        // show up as well.
        const std::string delta = Diff(from, to).Text();
        ASSERT_TRUE(Patch(from, Parsed(delta)) == to) << from.Text() << '\n' << to.Text() << '\n' << delta;
        // The delta must be null exactly when the documents are equal, in both directions.
        ASSERT_EQ(delta == "null", from == to);
    }
}

TEST(Delta, UnderstandsMovesAndChangesInsideTheListsOfPeers) {
    // The 3 marks a move: "first" leaves place 0 and goes to place 2. The nested change under "0"
    // counts in the finished list, where {"x":1} has become the first item.
    const Json delta = Parsed(R"({"_t":"a","_0":["",2,3],"0":{"x":[1,2]}})");
    EXPECT_EQ(Patch(Parsed(R"(["first",{"x":1},3])"), delta).Text(), R"([{"x":2},3,"first"])");
}

// Covers a delta that is no object, unknown shapes and marks, deltas for another kind of value,
// places outside the list, and text patches that don't match, have a bad escape or lack their
// header. Each must end in a JsonError.
TEST(Delta, RefusesWhatDoesNotFit) {
    const Json document = Parsed(R"({"list":[1],"text":"abc","number":1})");
    for (const char* delta :
         {"7", R"({"number":[]})", R"({"number":[1,2,9]})", R"({"number":{"a":[1]}})", R"({"number":{"_t":"a"}})",
          R"({"list":{"_t":"a","_1":[1,0,0]}})", R"({"list":{"_t":"a","5":[1]}})", R"({"list":{"_t":"a","-1":[1]}})",
          R"({"list":{"_t":"a","_0":["",-1,3]}})", R"({"text":["@@ -1 +1 @@\n-x\n+y\n",0,2]})",
          R"({"text":["@@ -1 +1 @@\n-a\n+%zz\n",0,2]})", R"({"text":["-a\n",0,2]})"})
        EXPECT_THROW(Patch(document, Parsed(delta)), JsonError) << delta;
}

// The emoji takes two units, so the letters behind it begin at 3. The two emoji differ only in
// their second unit, yet the pair is replaced whole, since half of it would be no valid text. In
// the last case the second hunk begins at 47, not 48: it counts in the text that the first hunk
// has already shortened by one.
TEST(TextPatch, CountsUtf16UnitsAndEscapesItsLines) {
    const struct {
        std::string from, to, patch;
    } cases[] = {
        {"😀abcdefgh", "😀abcdefgh%\n", "@@ -3,8 +3,10 @@\n abcdefgh\n+%25%0A\n"},
        {"😀", "😁", "@@ -1,2 +1,2 @@\n-%F0%9F%98%80\n+%F0%9F%98%81\n"},
        {"", "a b+", "@@ -0,0 +1,4 @@\n+a b+\n"},
        {letters, letters.substr(1, 50), "@@ -1,5 +1,4 @@\n-a\n bcde\n@@ -47,5 +47,4 @@\n VWXY\n-Z\n"},
    };
    for (const auto& [from, to, patch] : cases) {
        EXPECT_EQ(MakeTextPatch(from, to), patch);
        EXPECT_EQ(ApplyTextPatch(from, patch), to);
    }
}

TEST(TextPatch, FindsTheNearestPlaceInATextThatHasChanged) {
    // Places count from 1. Place 6 is index 5, with matches at 2 and 7, so the nearer second one
    // is taken. In "aab_____aab" both lie 4 away from index 4, and the later wins. A place beyond
    // the end still finds the only match.
    const std::tuple<std::string, int, std::string> cases[] = {
        {"__aab__aab", 6, "__aab__X"}, {"__aab__aab", 4, "__X__aab"}, {"aab_____aab", 5, "aab_____X"},
        {"aaaab", 1, "aaX"},           {"__aab", 40, "__X"},          {"____aab___", 1, "____X___"}};
    for (const auto& [text, place, patched] : cases)
        EXPECT_EQ(ApplyTextPatch(text, fmt::format("@@ -{0},3 +{0} @@\n-aab\n+X\n", place)), patched) << text << place;
    EXPECT_EQ(ApplyTextPatch("aaaaaa", "@@ -9,3 +9 @@\n-aab\n+X\n"), std::nullopt);
}

TEST(TextPatch, CopesWithLongTextsThatHaveLittleInCommon) {
    Random random(3);
    // No piece contains an x, so the 3000 at the end have no partner in the other text.
    const std::string from = RandomText(random, 20'000) + std::string(3000, 'x');
    const std::string to = RandomText(random, 20'000);
    EXPECT_EQ(ApplyTextPatch(from, MakeTextPatch(from, to)), to);
}

TEST(CommonSubsequence, IsALongestOne) {
    Random random(5);
    for (int round = 0; round < 500; ++round) {
        const std::string a = RandomText(random, 12);
        const std::string b = RandomText(random, 12);
        // Each cell holds the best length for the first i bytes of one text and the first j of the
        // other; the additional row and column of zeros stand for empty beginnings. Only lengths
        // are compared, since several subsequences may be equally long.
        std::vector longest(a.size() + 1, std::vector<size_t>(b.size() + 1));
        for (size_t i = 0; i < a.size(); ++i)
            for (size_t j = 0; j < b.size(); ++j)
                longest[i + 1][j + 1] =
                    a[i] == b[j] ? longest[i][j] + 1 : std::max(longest[i][j + 1], longest[i + 1][j]);
        const auto common = CommonSubsequence(a.size(), b.size(), [&](size_t i, size_t j) { return a[i] == b[j]; });
        ASSERT_EQ(common.size(), longest.back().back()) << a << " / " << b;
    }
}

// Every hunk looks for 300 a's and a b in a text of a's, so nearly every position matches up to
// the last character. Compared directly, that is about 240,000 × 301, or 72 million, steps for
// each of the 800 hunks.
TEST(TextPatch, IsRefusedIfItAsksForEndlessSearching) {
    const std::string text(240'000, 'a');
    std::string patch;
    for (int hunk = 0; hunk < 800; ++hunk)
        patch += "@@ -1,301 +1,301 @@\n-" + std::string(300, 'a') + "b\n+x\n";
    EXPECT_EQ(ApplyTextPatch(text, patch), std::nullopt);
}
