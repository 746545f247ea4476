#include "engine/base/Log.h"
#include "engine/documents/Texts.h"
#include "engine/scene/SceneObject.h"
#include "net/transport/NetUtils.h"
#include "support/EngineTest.h"
#include "support/Loopback.h"

#include <cmath>
#include <map>
#include <set>

using NetHelpers = EngineTest;

TEST_F(NetHelpers, WriteDurations) {
    WriteContent("Texts/en.json",
                 R"({"UI_TIME_DAYS": "d", "UI_TIME_HOURS": "h", "UI_TIME_MINUTES": "m", "UI_TIME_SECONDS": "s"})");
    const std::pair<std::string, std::string> cases[] = {
        {NetUtils::HumanTime(75.5f), "01:15.50"},
        {NetUtils::HumanTime(5.004f), "00:05.00"},
        {NetUtils::HumanTime(59.999f), "00:59.99"},
        {NetUtils::HumanTime(59.9996f), "01:00.00"},
        {NetUtils::HumanTime(90000), "25:00:00.00"},
        {NetUtils::HumanTime(90005, false, false, false, false), "01:05"},
        {NetUtils::HumanTime(NAN), "-"},
        {NetUtils::HumanTime(1e12f), "-"},
        {NetUtils::HumanTimeVerbose(90061), "1d 1h 1m 1s"},
        {NetUtils::HumanTimeVerbose(90061, false, false, true, false), "25h 1m "},
        {NetUtils::HumanTimeVerbose(3725, true, false, true, true, true), "1h "},
        {NetUtils::HumanTimeAgo(-5), "0m"},
        {NetUtils::HumanTimeAgo(7300), "2h"},
        {NetUtils::HumanTimeAgo(86400 + 7200), "1d 2h"},
        {NetUtils::HumanTimeAgo(2 * 86400 + 7200), "2d"},
    };
    for (const auto& [written, expected] : cases)
        EXPECT_EQ(written, expected);
}

TEST_F(NetHelpers, CountLevelsAndRankValues) {
    for (const auto& [xp, level, missing, required] :
         {std::array{0, 0, 100, 100}, {250, 1, 50, 200}, {600, 3, 0, 300}}) {
        int missingXp = -1, requiredXp = -1;
        EXPECT_EQ(NetUtils::GetLevel(std::array{100, 200, 300}, xp, missingXp, requiredXp), level);
        EXPECT_EQ(std::pair(missingXp, requiredXp), std::pair(missing, required));
    }
    EXPECT_EQ(NetUtils::Median({3, 1, 2}), 2);
    EXPECT_EQ(NetUtils::Median({4, 1, 3, 2}), 2.5);
    for (const auto& [percentile, value] : {std::pair{0.0f, 50}, {0.125f, 45}, {0.25f, 40}, {1.5f, 10}})
        EXPECT_EQ(NetUtils::Percentile({10, 30, 20, 40, 50}, percentile), value);
    EXPECT_EQ(NetUtils::Percentile({7}, 0.5f), 7);
}

TEST_F(NetHelpers, RememberAnAddressAndKeepAskingForOneThatFails) {
    std::optional<std::string> found;
    const auto keep = [&](std::optional<std::string> address) { found = std::move(address); };
    NetUtils::DnsLookup("localhost", keep);
    ASSERT_TRUE(RunUntilReally([&] { return found.has_value(); }));
    found.reset();
    NetUtils::DnsLookup("localhost", keep);
    EXPECT_EQ(std::exchange(found, {}), "127.0.0.1");

    NetUtils::DnsLookup("", keep);
    size_t failures = 0;
    EXPECT_TRUE(RunUntilReally([&] { return (failures += TakeErrors().size()) >= 2; }));
    EXPECT_FALSE(found);
}

TEST_F(NetHelpers, KeepEntriesAndDaysUnique) {
    std::vector<int> list = {1};
    NetUtils::AddRangeIfMissing(list, {2, 1, 2});
    EXPECT_THAT(list, testing::ElementsAre(1, 2));

    std::vector<DateTime> days = {DateTime::FromCalendar({2030, 1, 1, 0})};
    EXPECT_FALSE(NetUtils::AddUniqueDate(days, DateTime::FromCalendar({2030, 1, 1, 23})));
    EXPECT_TRUE(NetUtils::AddUniqueDate(days, DateTime::FromCalendar({2030, 1, 2, 0})));
    EXPECT_TRUE(NetUtils::ContainsDate(days, DateTime::FromCalendar({2030, 1, 2, 12})));
}

TEST_F(NetHelpers, TakeOnlyWholeVectorsFromACall) {
    const PackedList arguments = {true, 1.0f, 2.0f, 3.0f};
    EXPECT_TRUE(NetUtils::GetVector3(arguments, 1) == (Vec3{1, 2, 3}));
    EXPECT_THROW(NetUtils::GetVector3(arguments, 0), std::invalid_argument);
    EXPECT_THROW(NetUtils::GetVector3(arguments, 2), std::invalid_argument);
}

TEST_F(NetHelpers, WriteUnitsInTheLanguageOfNow) {
    EXPECT_EQ(NetUtils::HumanTimeVerbose(3600, true, false, false, false), "1h ");
    ASSERT_TRUE(Texts::SetLanguage("ru"));
    EXPECT_EQ(NetUtils::HumanTimeVerbose(3600, true, false, false, false), "1ч ");
    ASSERT_TRUE(Texts::SetLanguage("en"));
}

TEST_F(NetHelpers, ConvertWhatCanBeConverted) {
    EXPECT_EQ(NetUtils::ConvertTo<int>(2.5f), 2);
    EXPECT_EQ(NetUtils::ConvertTo<float>(std::string("1.5")), 1.5f);
    EXPECT_EQ(NetUtils::ConvertTo<bool>(uint8_t{3}), true);
    EXPECT_EQ(NetUtils::ConvertTo<std::string>(-7), "-7");
    EXPECT_EQ(NetUtils::ConvertTo<int>({}), std::nullopt);
    for (const PackedValue& value : PackedList{300, UINT64_MAX, std::string("many"), Bytes{1}})
        EXPECT_THROW(NetUtils::ConvertTo<int8_t>(value), JsonError);
}

TEST_F(NetHelpers, TellWholeNumbersFromOtherNumbersAndFromTheRest) {
    const std::tuple<PackedValue, bool, bool> cases[] = {
        {int8_t{-3}, true, true},     {UINT64_MAX, true, true}, {0, true, true},    {2.0f, false, true},
        {2.0, false, true},           {true, false, false},     {{}, false, false}, {std::string("1"), false, false},
        {PackedList{1}, false, false}};
    for (const auto& [value, isInteger, isNumeric] : cases) {
        EXPECT_EQ(NetUtils::IsInteger(value), isInteger) << value.index();
        EXPECT_EQ(NetUtils::IsNumeric(value), isNumeric) << value.index();
    }
}

TEST_F(NetHelpers, PackAnyDataAndMakeUpTextsOfTheirAlphabet) {
    EXPECT_EQ(NetUtils::GetRandomString(0), "");
    const std::string text = NetUtils::GetRandomString(5000);
    EXPECT_EQ(text.size(), 5000);
    EXPECT_EQ(std::set(text.begin(), text.end()).size(), 65);
    EXPECT_NE(NetUtils::GetRandomString(20), NetUtils::GetRandomString(20));

    for (const Bytes& data : {Bytes(), ToBytes(text), Bytes(100'000, 7)})
        EXPECT_EQ(NetUtils::DecompressGzip(NetUtils::CompressGzip(data)), data);
    EXPECT_LT(NetUtils::CompressGzip(Bytes(100'000, 7)).size(), 1000);
}

TEST_F(NetHelpers, CountAndReplaceEntries) {
    std::map<std::string, int> counts{{"a", 1}, {"b", 2}};
    NetUtils::IncrementKey(counts, "a");
    NetUtils::IncrementKey(counts, "c", 5);
    EXPECT_EQ(&NetUtils::AppendOrReplace(counts, {{"b", 9}, {"d", 4}}), &counts);
    EXPECT_EQ(counts, (std::map<std::string, int>{{"a", 2}, {"b", 9}, {"c", 5}, {"d", 4}}));
}

struct Switched : Component {
    void OnEnable() override { changes += '+'; }
    void OnDisable() override { changes += '-'; }

    std::string changes;
};

TEST_F(NetHelpers, SwitchAComponentOnlyWhenThatChangesIt) {
    const Ref<Switched> component = Make<Switched>();
    for (const bool enabled : {true, false, false, true})
        NetUtils::SetEnabledFast(component, enabled);
    EXPECT_EQ(component->changes, "+-+");
}
