#include "engine/documents/Texts.h"
#include "engine/time/DateTime.h"
#include "support/EngineTest.h"

using Translations = EngineTest;

TEST_F(Translations, FollowTheLanguage) {
    WriteContent("Texts/en.json", R"({"LAP": "Lap", "ONLY_ENGLISH": "x"})");
    WriteContent("Texts/de.json", R"({"LAP": "Runde"})");
    std::vector<std::string> heard;
    Texts::changed.Add(this, [&] { heard.push_back(Texts::Of("LAP")); });
    EXPECT_EQ(Texts::Of("LAP"), "Lap");

    EXPECT_TRUE(Texts::SetLanguage("de-DE"));
    EXPECT_TRUE(Texts::SetLanguage("de-DE"));
    EXPECT_FALSE(Texts::SetLanguage("xx"));
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_THAT(heard, testing::ElementsAre("Runde"));
    EXPECT_EQ(Texts::Of("ONLY_ENGLISH"), "");
    EXPECT_EQ(Texts::Number(1234.5, 2), "1.234,50");
    EXPECT_EQ(Texts::ShortDate(DateTime::FromCalendar({2030, 1, 31, 23})), "31.01.30");
}

TEST(Texts, FormatFillsPlacesOnceAndLeavesTheRest) {
    EXPECT_EQ(Texts::Format("{1} of {0}, {1}", 3, "{0}"), "{0} of 3, {0}");
    EXPECT_EQ(Texts::Format("{{0}} {2} {x} {0", 1), "{0} {2} {x} {0");
}

TEST(Texts, KnowUnicode) {
    EXPECT_EQ(Texts::Length("aя😀"), 4);
    EXPECT_EQ(Texts::Upper("straße круг"), "STRASSE КРУГ");
    EXPECT_EQ(Texts::Decomposed("é"), "e\u0301");
    EXPECT_EQ(Texts::ClassOf(U'\u0301'), Texts::CharacterClass::Mark);
    EXPECT_EQ(Texts::ToUtf8(Texts::ToCodePoints("a\xFF")), "a\uFFFD");
    EXPECT_EQ(Texts::CurrencySign("RUB"), "₽");
    EXPECT_EQ(Texts::CurrencySign("ZZZ"), "ZZZ");
}
