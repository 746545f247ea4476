#include "core/Extensions.h"
#include "core/MathHelper.h"
#include "core/RichTextExtensions.h"
#include "core/TextUtility.h"
#include "net/room/ConnectionQueries.h"
#include "net/room/NetClient.h"

#include <gmock/gmock.h>

#include <map>
#include <memory>
#include <queue>

using testing::ElementsAre;

TEST(Extensions, NeverReadPastTheBytes) {
    const Bytes bytes = ToBytes("ab");
    EXPECT_TRUE(Extensions::StartsWith(bytes, ToBytes("b"), 1));
    EXPECT_FALSE(Extensions::StartsWith(bytes, ToBytes("bc"), 1));
    EXPECT_FALSE(Extensions::StartsWith(bytes, ToBytes("b"), 9));
    EXPECT_FALSE(Extensions::EndsWith(bytes, ToBytes("xab")));
    EXPECT_EQ(Extensions::ToString(nullptr), "null bytes");
    EXPECT_THROW(Extensions::ToString(&bytes, 1, 2), std::out_of_range);
}

TEST(Extensions, SplittingLeavesTheRestOut) {
    EXPECT_THAT(Extensions::Split("abcdäfg", 3), ElementsAre("abc", "däf"));
    EXPECT_THAT(Extensions::Split("abc", 0), ElementsAre());
    EXPECT_THAT(Extensions::Split(Bytes{1, 9, 0, 0, 9, 2, 3, 9, 4}, Bytes{9}, 0, 99, true),
                ElementsAre(Bytes{1}, Bytes{2, 3}));
}

TEST(Extensions, WriteTextsAsPlayersAndLogsShowThem) {
    for (const auto& [amount, text] : {std::pair{0, "0"}, {999, "999"}, {1000, "1 000"}, {-123'456, "-123 456"}})
        EXPECT_EQ(RichTextExtensions::GetCurrencyString(amount), text);
    EXPECT_EQ(TextUtility::ColorText("x", "red", 150), "<size=100%><color=red>x</color></size>");
    EXPECT_EQ(Extensions::Dump(std::map<int, char>{{1, 'a'}, {2, 'b'}}), "1=a, 2=b, ");
    EXPECT_EQ(Extensions::Join(std::vector{1, 2, 3}), "1,2,3");
}

TEST(Extensions, AskOnlyTheConnectionsThatAreThere) {
    const NetClient idle;
    for (const NetClient* client : std::initializer_list<const NetClient*>{&idle, nullptr})
        EXPECT_FALSE(Extensions::IsConnected(client) || Extensions::IsConnecting(client) ||
                     Extensions::GetPing(client));
}

TEST(SweptSpheres, TellWhenTheyMeet) {
    float touch = -1, part = -1;
    EXPECT_FALSE(MathHelper::SphereSphereSweep(1, {}, {0, 0, 1}, 1, {0, 0, 10}, {0, 0, 11}, touch, part));
    EXPECT_FALSE(MathHelper::SphereSphereSweep(1, {}, {0, 0, 1}, 1, {3, 0, 10}, {3, 0, 10}, touch, part));
    ASSERT_TRUE(MathHelper::SphereSphereSweep(1, {}, {0, 0, 4}, 1, {0, 0, 10}, {0, 0, 10}, touch, part));
    EXPECT_EQ(std::pair(touch, part), std::pair(2.0f, 3.0f));
}

TEST(Extensions, EmptyAQueueAndCopyElementByElement) {
    std::queue<std::string> queue(std::deque<std::string>{"a", "b"});
    for (const std::optional<std::string> head : {std::optional("a"), std::optional("b"), std::optional<const char*>()})
        EXPECT_EQ(Extensions::TryDequeue(queue), head);

    struct Original {
        int value;
        std::unique_ptr<int> Clone() const { return std::make_unique<int>(value); }
    };
    EXPECT_THAT(Extensions::Clone(std::array{Original{1}, Original{2}}),
                ElementsAre(testing::Pointee(1), testing::Pointee(2)));
}
