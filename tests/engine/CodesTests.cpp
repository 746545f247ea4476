/*
 * Checks the binary and text codings against fixed expected forms, then in the opposite direction
 * wherever a decoder is called. Packed values go through Pack, are compared as hex and return
 * through Unpack. Gzip and Base64 make the same round trip and must also refuse damaged input.
 * Hashes, form encoding and random identifiers are compared with a known result or a pattern.
 */
#include "engine/documents/Codes.h"
#include "engine/documents/Packed.h"
#include "support/EngineTest.h"

#include <fmt/ranges.h>

namespace {

using PackedValues = EngineTest;

std::string Hex(std::span<const uint8_t> bytes) {
    return fmt::format("{:02X}", fmt::join(bytes, " "));
}

} // namespace

TEST_F(PackedValues, KeepTheWidthOfNumbersAndUseTheShortestHeaders) {
    // The beginning shows the type byte, the length and the first content byte; the size covers
    // the rest. PackedMap(16) has 3 header bytes and 16 pairs of one-byte nulls, so 3 + 32 = 35.
    const struct {
        PackedValue value;
        std::string beginning;
        size_t size;
    } cases[] = {
        {{}, "C0", 1},
        {true, "C3", 1},
        {int8_t(-2), "D0 FE", 2},
        {uint8_t(2), "CC 02", 2},
        {int16_t(-2), "D1 FF FE", 3},
        {uint16_t(2), "CD 00 02", 3},
        {int32_t(2), "D2 00 00 00 02", 5},
        {uint32_t(2), "CE 00 00 00 02", 5},
        {int64_t(258), "D3 00 00 00 00 00 00 01 02", 9},
        {uint64_t(2), "CF 00 00 00 00 00 00 00 02", 9},
        {1.5f, "CA 3F C0 00 00", 5},
        {1.5, "CB 3F F8 00 00 00 00 00 00", 9},
        {std::string(31, 'a'), "BF 61", 32},
        {std::string(32, 'a'), "D9 20 61", 34},
        {std::string(256, 'a'), "DA 01 00 61", 259},
        {std::string(65536, 'a'), "DB 00 01 00 00 61", 65541},
        {Bytes(), "C4 00", 2},
        {Bytes(256, 7), "C5 01 00 07", 259},
        {PackedList(15), "9F C0", 16},
        {PackedList(16), "DC 00 10 C0", 19},
        {PackedMap(16), "DE 00 10 C0", 35},
        {PackedMap{{"f", PackedList{false, "x"}}}, "81 A1 66 92 C2 A1 78", 7},
    };
    for (const auto& [value, beginning, size] : cases) {
        const Bytes packed = Pack(value);
        EXPECT_THAT(Hex(packed), testing::StartsWith(beginning));
        EXPECT_EQ(packed.size(), size) << beginning;
        EXPECT_TRUE(Unpack(packed) == value) << beginning;
    }
}

// 0x92 opens a list of two. 0x7F and 0xE0 hold their number in the type byte itself and must come
// back as the 8-bit types, 127 unsigned and -32 signed.
TEST_F(PackedValues, ReadTheOneByteNumbersOfOthers) {
    EXPECT_TRUE(Unpack(Bytes{0x92, 0x7F, 0xE0}) == PackedValue(PackedList{uint8_t(127), int8_t(-32)}));
}

TEST_F(PackedValues, RefuseHostileData) {
    // In turn: nothing at all, an unassigned type byte, a number cut short, a list and a text
    // claiming 4294967295 entries, and 200,000 nested lists without an innermost value.
    for (const Bytes& data : {Bytes(), Bytes{0xC1}, Bytes{0xD2, 0}, Bytes{0xDD, 0xFF, 0xFF, 0xFF, 0xFF, 0xC0},
                              Bytes{0xDB, 0xFF, 0xFF, 0xFF, 0xFF}, Bytes(200'000, 0x91)}) {
        EXPECT_FALSE(Unpack(data));
        EXPECT_EQ(TakeErrors().size(), 1u);
    }
}

TEST(Codes, GzipGoesBothWaysAndReportsWhatIsBroken) {
    const Bytes data(100'000, 'x');
    Bytes packed = Codes::Gzip(data);
    EXPECT_THAT(Hex(packed), testing::StartsWith("1F 8B 08"));
    EXPECT_EQ(Codes::Gunzip(packed), data);
    EXPECT_EQ(Codes::Gunzip(Codes::Gzip({})), Bytes());
    // The second argument limits the unpacked size, so one byte less than the data needs must
    // fail.
    EXPECT_FALSE(Codes::Gunzip(packed, data.size() - 1));
    EXPECT_FALSE(Codes::Gunzip(data));
    packed.pop_back();
    EXPECT_FALSE(Codes::Gunzip(packed));
}

TEST(Codes, Base64IsStrict) {
    for (const auto& [plain, coded] : {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"\xFB\xFF\xBF", "+/+/"}}) {
        EXPECT_EQ(Codes::ToBase64(ToBytes(plain)), coded);
        EXPECT_EQ(Codes::FromBase64(coded), ToBytes(plain));
    }
    // Missing, surplus or lone padding, a letter after padding, a blank and the URL alphabet are
    // all refused.
    for (const char* broken : {"Zg", "Z===", "====", "Zg=a", " Zg=", "Zm-_"})
        EXPECT_FALSE(Codes::FromBase64(broken)) << broken;
}

TEST(Codes, HaveTheirStandardForms) {
    EXPECT_EQ(Codes::Sha1("abc"), "a9993e364706816aba3e25717850c26c9cd0d89d");
    EXPECT_EQ(Codes::FormEncode("a b&c=+é"), "a+b%26c%3D%2B%C3%A9");
    EXPECT_THAT(Codes::NewUuid(),
                testing::MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
    EXPECT_THAT(Codes::NewSecret(32), testing::MatchesRegex("[A-Za-z0-9]{32}"));
    EXPECT_NE(Codes::NewUuid(), Codes::NewUuid());
}
