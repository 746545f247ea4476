#include "backend/data/StoreReceipt.h"
#include "engine/documents/Codes.h"
#include "support/EconomyRulesTest.h"

namespace {

using namespace testing;

const std::string prefix = "com.orvalis.vantor_";

class StoreRules : public EconomyRulesTest {
protected:
    StoreReceipt Receipt(const std::string& product) {
        return {Codes::NewUuid(), prefix + product, StoreReceipt::AccountOf(rules->world.id, me.Id)};
    }

    WebReply Hand(const std::string& product, const std::string& receipt) {
        return rules->web.Answer(Signed(fmt::format("/economy/purchase/{}{}/KART_KART", prefix, product), receipt));
    }

    User Buy(const std::string& product) {
        return me = RecordIn(Hand(product, Receipt(product).SignedText(Authorization::ReadSalt())));
    }
};

} // namespace

TEST_F(StoreRules, APaymentCountsOnceAlsoInALaterSession) {
    NewPlayer();
    const std::string receipt = Receipt("bundle_starter").SignedText(Authorization::ReadSalt());
    const User first = RecordIn(Hand("bundle_starter", receipt));
    EXPECT_GT(first.GetBalance("diamonds"), me.GetBalance("diamonds"));
    me = RecordIn(rules->web.Answer({"POST", "/user/login", "", fmt::format(R"({{"UserGuid":"{}"}})", me.UserGuid)}));
    const User second = RecordIn(Hand("bundle_starter", receipt));
    EXPECT_EQ(second.GetBalance("diamonds"), first.GetBalance("diamonds"));
    EXPECT_EQ(Write(second.Rewards).Text(), Write(first.Rewards).Text()) << "the game still has to show them";
    EXPECT_THAT(second.PurchasedIaps, ElementsAre(prefix + "bundle_starter"));
    EXPECT_EQ(second.LastPurchaseTime, rules->world.clock.Now());
}

TEST_F(StoreRules, AReceiptIsWorthNothingElsewhereNorBeforeThePayment) {
    NewPlayer();
    const std::string salt = Authorization::ReadSalt();
    StoreReceipt elsewhere = Receipt("gems1"), somebodys = elsewhere, pending = elsewhere;
    elsewhere.account = StoreReceipt::AccountOf("another server", me.Id);
    somebodys.account = StoreReceipt::AccountOf(rules->world.id, me.Id + 1);
    pending.purchaseState = StoreReceipt::pending;
    const std::string good = Receipt("gems1").SignedText(salt);
    std::string changed = good;
    changed.replace(changed.find("gems1"), 5, "gems4");
    const std::pair<std::string, std::string> cases[] = {
        {"gems1", elsewhere.SignedText(salt)},
        {"gems1", somebodys.SignedText(salt)},
        {"gems1", pending.SignedText(salt)},
        {"gems4", good},
        {"gems4", changed},
        {"gems1", Receipt("gems1").SignedText("guessed")},
        {"gems1", "{}"},
        {"coins1", Receipt("coins1").SignedText(salt)},
    };
    for (const auto& [product, receipt] : cases)
        EXPECT_THAT(Hand(product, receipt).status, AllOf(Ge(400), Lt(500))) << product << ' ' << receipt;
    EXPECT_EQ(Stored().GetBalance("diamonds"), me.GetBalance("diamonds"));
    EXPECT_THAT(Stored().PurchasedIaps, IsEmpty());
}

TEST_F(StoreRules, ThePassIsSoldOnceASeasonWithTenTiersOrWithout) {
    const SharedZestPassSeason pass = rules->world.PassOf(rules->world.CurrentSeason().number);
    for (const auto& [product, tiers] : {std::pair{"zestpass", 0}, {"zestpass10_discount", 10}}) {
        NewPlayer([&](Account& player) { player.Balance("zestPassToken") = pass.Rewards[3].TokensRequired + 1; });
        EXPECT_TRUE(Buy(product).ZestPassActive);
        EXPECT_EQ(me.GetBalance("zestPassToken"), pass.Rewards[3 + tiers].TokensRequired + 1);
        EXPECT_THROW(Buy("zestpass"), std::runtime_error);
    }
}

TEST_F(StoreRules, TheGiftForEarlyFansIsGivenOnce) {
    NewPlayer();
    const std::string path = fmt::format("/economy/prereg/{}prereg/KART_KART", prefix);
    EXPECT_EQ(Send(path).Rewards.size(), 2);
    EXPECT_THROW(Send(path), std::runtime_error);
    EXPECT_THROW(Send(fmt::format("/economy/prereg/{}gems4/KART_KART", prefix)), std::runtime_error);
}
