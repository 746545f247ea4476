#include "backend/data/SharedEconomy.h"
#include "core/JsonExtensions.h"
#include "support/EngineTest.h"

using JsonHelpers = EngineTest;

TEST_F(JsonHelpers, GetValueTellsMissingFromNullAndFromTheWrongKind) {
    const Json object = Json::ParseOrThrow(R"({"null": null, "list": [1, 2], "whole": 3})");
    EXPECT_EQ(JsonExtensions::GetValue(nullptr, "a", 5), 5);
    EXPECT_EQ(JsonExtensions::GetValue(object, "a", 5), 5);
    EXPECT_EQ(JsonExtensions::GetValue(object, "null", 5), 0);
    EXPECT_EQ(JsonExtensions::GetValue<float>(object, "whole"), 3);
    EXPECT_THAT(JsonExtensions::GetValue<std::vector<int>>(object, "list"), testing::ElementsAre(1, 2));
    EXPECT_THROW(JsonExtensions::GetValue<int>(object, "list"), JsonError);
    EXPECT_THROW(JsonExtensions::GetValue<int>(object["list"], "a"), JsonError);
}

TEST_F(JsonHelpers, ParsingLogsInsteadOfThrowing) {
    EXPECT_FALSE(JsonExtensions::ParseJson("{oops"));
    EXPECT_FALSE(JsonExtensions::ParseJson("[]"));
    EXPECT_FALSE(JsonExtensions::ParseJson<std::vector<int>>(R"(["a"])"));
    EXPECT_EQ(TakeErrors().size(), 3u);
    EXPECT_EQ(JsonExtensions::GetJsonString(std::optional<int>()), "null");
}

TEST_F(JsonHelpers, InsertKeepsPlacesAndDeltasStartFromNothing) {
    Json root = Json::ParseOrThrow(R"({"b": 0, "c": 3})");
    const Json other = Json::ParseOrThrow(R"({"a": 1, "b": 2})");
    JsonExtensions::Insert(root, &other);
    EXPECT_EQ(JsonExtensions::GetPatch(JsonExtensions::GetDiff(root)).Text(), R"({"b":2,"c":3,"a":1})");
    EXPECT_FALSE(JsonExtensions::GetDiff(Json::Object()));
}

TEST_F(JsonHelpers, AMissingObjectOrListIsNoErrorButAnotherKindIs) {
    const Json object = Json::ParseOrThrow(R"({"null": null, "list": [1, 2]})");
    EXPECT_TRUE(JsonExtensions::ContainsKey(&object, "null"));
    EXPECT_FALSE(JsonExtensions::ContainsKey(&object, "a"));
    EXPECT_FALSE(JsonExtensions::ContainsKey(nullptr, "null"));
    EXPECT_EQ(JsonExtensions::JArray(object.Find("list")), object.Find("list"));
    EXPECT_EQ(JsonExtensions::JArray(object.Find("a")), nullptr);
    EXPECT_THROW(JsonExtensions::JArray(&object), JsonError);
}

TEST_F(JsonHelpers, ACopyOfARecordCanBeChangedWithoutTouchingIt) {
    const SharedPurchasableItem item{
        .Name = "gems1", .prices = {{1, "iap"}}, .rewards = {{80, 80, "CURRENCY", "diamonds"}}};
    const SharedPurchasableItem pieceByPiece{
        .Name = item.Name, .prices = {item.prices[0].Copy()}, .rewards = {item.rewards[0].Copy()}};
    for (SharedPurchasableItem copy :
         {JsonExtensions::Clone(item), SharedPurchasableItem::CopyFrom(item), pieceByPiece}) {
        EXPECT_EQ(Write(copy), Write(item));
        copy.prices[0].amount = copy.rewards[0].max = 7;
        EXPECT_EQ(item.prices[0].amount, 1);
        EXPECT_EQ(item.rewards[0].max, 80);
    }
}
