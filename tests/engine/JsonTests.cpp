/*
 * Checks JSON text, JSON values and the reading and writing of described records. Vehicle and Van
 * give nearly each field another type or mark, so one written record shows the marks side by side.
 * Text is parsed into Json, read into a Van and written again. Broken, oversized or ill-fitting
 * input must give nothing or throw a JsonError.
 */
#include "engine/base/OrderedMap.h"
#include "engine/describe/Description.h"
#include "engine/math/Decimal.h"
#include "engine/time/DateTime.h"

#include <gmock/gmock.h>

namespace {

enum class Gear { REVERSE = -1, LOW, HIGH = 7 };

struct Vehicle {
    static void Describe(Description<Vehicle>& d) { d.Field("Id", &Vehicle::id); }

    std::uint32_t id = 4;
};

struct Van : Vehicle {
    // The base comes first, so its Id leads the written record, and the other fields follow in the
    // order given here.
    static void Describe(Description<Van>& d) {
        d.Base<Vehicle>();
        d.Field("Gear", &Van::gear);
        d.Field("Wanted", &Van::wanted, Mark::ByName);
        d.Field("Driver", &Van::driver, Mark::OmitUnset);
        d.Field("Plate", &Van::plate, Mark::EmptyTextIfUnset);
        d.Field("Load", &Van::load);
        d.Field("Notes", &Van::notes, Mark::AsJsonText);
        d.Field("Key", &Van::key);
        d.Field("Prices", &Van::prices);
        d.Field("Built", &Van::built);
        d.Field("Towed", &Van::towed);
        d.Field("Secret", &Van::secret, Mark::NeverWritten);
    }

    Gear gear = Gear::LOW, wanted = Gear::LOW;
    std::optional<std::string> driver;
    std::optional<int> plate, load;
    Json notes;
    Bytes key;
    OrderedMap<Gear, Decimal> prices;
    DateTime built;
    std::vector<Van> towed;
    int secret = 0;
};

Json EmptyObjects(int count) {
    Json list = Json::List();
    while (count-- > 0)
        list.Append(Json::Object());
    return list;
}

} // namespace

TEST(JsonText, ComesOutByteForByte) {
    // Integers and fractions stay apart: 1 and 1.0 keep their forms, and 9007199254740993, which a
    // double can't hold, survives exactly. A repeated name keeps its first place but takes the
    // last value, so a becomes 3 ahead of b.
    const std::pair<std::string, std::string> cases[] = {
        {R"( { "b" : 1 , "a" : [ true , null , { } , [ ] ] } )", R"({"b":1,"a":[true,null,{},[]]})"},
        {"[1, 1.0, -0.5, 1e2, 0.1, 9007199254740993, 1e300]", "[1,1.0,-0.5,100.0,0.1,9007199254740993,1e+300]"},
        {R"("\u00e4\"\\\/\n\u0001")", R"("ä\"\\/\n\u0001")"},
        {R"({"a":1,"b":2,"a":3})", R"({"a":3,"b":2})"},
        {R"("2024-01-01T00:00:00+01:00")", R"("2024-01-01T00:00:00+01:00")"},
        {"\"a\xFF\"", "\"a\uFFFD\""},
    };
    for (const auto& [given, expected] : cases)
        EXPECT_EQ(Json::ParseOrThrow(given).Text(), expected);
    // A float is written with its own shortest digits, not those of the wider double. NaN has no
    // JSON form and becomes null, and half a character becomes the replacement character.
    EXPECT_EQ(Json::List({0.1f, std::nan(""), "\xC3"}).Text(), "[0.1,null,\"\uFFFD\"]");
}

TEST(JsonText, WhatIsBrokenOrEndlessGivesNothing) {
    using namespace std::string_literals;
    // The s suffix keeps the zero byte and the rubbish behind it in the string; a plain literal
    // would end there. The last text is well formed and is refused for its 500,000 objects alone.
    for (const std::string& text :
         {""s, "{\"a\":}"s, "1 2"s, "{\"a\":1}\0rubbish"s, std::string(200'000, '['), EmptyObjects(500'000).Text()})
        EXPECT_FALSE(Json::Parse(text));
}

TEST(JsonValues, TellNullFromMissingAndConvertOnlyNumbers) {
    // 4294967296 is 2 to the power of 32 and too large for int, so it throws instead of wrapping.
    // 2.5 is cut to 2.
    const Json json = Json::ParseOrThrow(R"({"none": null, "half": 2.5, "text": "1", "big": 4294967296})");
    EXPECT_TRUE(json.Has("none") && !json.Has("absent"));
    EXPECT_EQ(json.Get("none", 7), 7);
    EXPECT_EQ(json.Get("half", 0), 2);
    EXPECT_THROW(json.Get("text", 0), JsonError);
    EXPECT_THROW(json.Get("big", 0), JsonError);
    EXPECT_EQ(Json::ParseOrThrow(R"({"a":1,"b":2})"), Json::ParseOrThrow(R"({"b":2,"a":1})"));
    EXPECT_NE(Json(1), Json(1.0));
}

TEST(Records, AreReadLenientlyAndWrittenAsTheyAreMarked) {
    // Reading accepts other case in names, an enum as name or number, bytes as a list of numbers
    // and notes as plain JSON, and skips unknown members.
    const Van van = Read<Van>(Json::ParseOrThrow(R"({"unknown": 1, "gear": "high", "Wanted": -1, "Notes": {"a": 1},
        "Key": [1, 2, 3], "Prices": {"HIGH": 4.99, "LOW": 1}, "Built": "2020-05-06T07:08:09+01:00", "Secret": 5})"));
    const std::string text =
        R"({"Id":4,"Gear":7,"Wanted":"REVERSE","Plate":"","Load":null,"Notes":"{\"a\":1}",)"
        R"("Key":"AQID","Prices":{"HIGH":4.99,"LOW":1.0},"Built":"2020-05-06T06:08:09Z","Towed":[]})";
    EXPECT_EQ(van.secret, 5);
    EXPECT_EQ(Write(van).Text(), text);
    // The written form must also be readable: the empty Plate becomes unset again, and the notes
    // come back out of their text.
    EXPECT_EQ(Write(Read<Van>(Json::ParseOrThrow(text))).Text(), text);
}

TEST(Records, AFaultNamesItsField) {
    EXPECT_THAT([] { Read<Van>(Json::ParseOrThrow(R"({"Towed": [{}, {"Id": -1}]})")); },
                testing::ThrowsMessage<JsonError>(testing::StrEq("Towed.1.Id: expected a number in range, found -1")));
}

TEST(Records, AShortTextCannotStandForAHugeOne) {
    // An empty object takes two characters, but a Van takes the room of all its fields, so the
    // number of items is limited. The same holds for items behind pointers.
    EXPECT_EQ(Read<std::vector<Van>>(EmptyObjects(1000)).size(), 1000);
    EXPECT_THROW(Read<std::vector<Van>>(EmptyObjects(200'000)), JsonError);
    EXPECT_THROW(Read<std::vector<std::shared_ptr<Van>>>(EmptyObjects(200'000)), JsonError);
}
