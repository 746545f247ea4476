#include "backend/data/Shared.h"
#include "backend/data/SharedData.h"
#include "backend/player/User.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/KartStatsDef.h"
#include "kart/data/KartUpgradeDef.h"
#include "kart/data/PartBalanceHelper.h"
#include "kart/data/PartDef.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "presentation/decals/DecalManager.h"
#include "support/GameTest.h"

#include <algorithm>
#include <set>

using enum KartUpgradeType;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

class KartData : public GameTest {
protected:
    static Ref<KartUpgradeDef> UpgradesFrom(std::string_view record) {
        User user;
        user.UserData.Set("KART", Json::ParseOrThrow(record));
        return KartUpgradeDef::Create("KART_KART", user);
    }

    static const Json& Record() { return User::Me()->UserData["KART"]; }

    Ref<KartDef> ShownKart() const { return karts.GetVisualKartInstance(0)->Get<KartDef>(); }

    KartManager& karts = *KartManager::Instance();
};

TEST_F(KartData, StatsAreShownBetweenTheWeakestAndTheStrongestKart) {
    for (const Ref<KartDef>& kart : karts.karts)
        kart->kartStats->DefaultValues.MaxSpeed = kart->kartStats->MaxValues.MaxSpeed = 12;
    KartStatsDef& stats = *karts.GetKart(1)->kartStats;
    stats.DefaultValues.MaxSpeed = 10;
    stats.MaxValues.MaxSpeed = 20;
    karts.statDisplayRangeMin = 0.05f;
    karts.kartStatVisualRange = 500;
    karts.RefreshStats();

    for (const auto& [t, shown] : {std::pair{-1.0f, 25}, {0.0f, 25}, {0.5f, 258}, {1.0f, 490}, {1.7f, 490}})
        EXPECT_EQ(karts.GetKartStatDisplayValue(SPEED, stats, t), shown) << t;
    EXPECT_EQ(stats.GetStatVisualDifference(SPEED, 0.5f, 1), 232);
    EXPECT_FLOAT_EQ(karts.GetStatVisualT(SPEED, 15), 0.515f);
    EXPECT_THROW(stats.GetStat(static_cast<KartUpgradeType>(5), 0), std::out_of_range);
}

TEST_F(KartData, WhatIsBrokenInAKartRecordCountsAsMissing) {
    const std::pair<const char*, float> cases[] = {
        {R"({"UPGRADESCALARS": [0.1, 0.2, 0.3, 0.4, 0.5]})", 0.4f},
        {R"({"UPGRADESCALARS": [0.1, 0.2, 0.3]})", 0},
        {R"({"UPGRADESCALARS": [0.1, 0.2, "x", 0.4]})", 0},
        {R"({"UPGRADESCALARS": 3, "PARTS": {}})", 0},
        {R"({"UPGRADESCALARS": [1, 1, 1, 1], "PARTS": [7]})", 1},
        {R"({"UPGRADESCALARS": [1, 1, 1, 1], "PARTS": [null, {"Name": "PART_OF_TOMORROW"}]})", 1},
        {R"("KART_KART")", 0},
    };
    for (const auto& [record, nitro] : cases) {
        const Ref<KartUpgradeDef> upgrades = UpgradesFrom(record);
        EXPECT_FLOAT_EQ(upgrades->GetUpgrade(NITRO).t, nitro) << record;
        EXPECT_FLOAT_EQ(upgrades->GetUpgrade(NITRO).partModifier, 1) << record;
    }
}

TEST_F(KartData, PartsAddUpByTheirLevelAndLeaveGravityAlone) {
    Assets::Load<PartDef>("Parts/PART_ENGINE")->StatModifiers = Read<std::vector<PartStatModifier>>(
        Json::ParseOrThrow(R"([{"UpgradeType": "SPEED", "DefaultValue": 1.05, "MaxValue": 2}])"));
    Assets::Load<PartDef>("Parts/PART_TURBO")->StatModifiers = Read<std::vector<PartStatModifier>>(Json::ParseOrThrow(
        R"([{"UpgradeType": "SPEED", "MaxValue": 1.03}, {"UpgradeType": "GRAVITY", "MaxValue": 3}])"));

    const Ref<KartUpgradeDef> upgrades =
        UpgradesFrom(R"({"PARTS": [{"Name": "PART_ENGINE"}, {"Name": "PART_TURBO", "UsedCount": 99999}]})");

    EXPECT_FLOAT_EQ(upgrades->GetUpgrade(SPEED).partModifier, 1.08f);
    EXPECT_FLOAT_EQ(upgrades->GetUpgrade(HANDLING).partModifier, 1);
    EXPECT_FLOAT_EQ(upgrades->GetUpgrade(GRAVITY).partModifier, 1);
    EXPECT_EQ(upgrades->upgrades.size(), 5u);
}

TEST_F(KartData, ThePartBalanceRetunesARangeAtOnce) {
    const auto range = Read<ValueRange>(
        Json::ParseOrThrow(R"({"DefaultValue": 10, "MaxValue": 20, "SharedValue": "LOSER_SPEED_BOOST"})"));
    const std::tuple<const char*, float, float> cases[] = {
        {R"({})", 15, 0.5f},
        {R"({"LOSER_SPEED_BOOST": {"DefaultValue": 2, "MaxValue": 4, "CountMultiplier": 0.25}})", 3, 0.25f},
        {R"({"LOSER_SPEED_BOOST": {"DefaultValue": 2}})", 1, 0.5f},
    };
    for (const auto& [balance, halfway, multiplier] : cases) {
        Shared::sharedData().PartBalance = Json::ParseOrThrow(balance);
        EXPECT_FLOAT_EQ(range.GetValue(0.5f), halfway) << balance;
        EXPECT_FLOAT_EQ(PartBalanceHelper::LoserSpeedBoostCountMultiplier(), multiplier) << balance;
    }
}

TEST_F(KartData, APartTellsItsValuesAndWhatTheNextLevelAdds) {
    WriteContent("Parts/Sample.json", R"({"type": "PartDef", "Rarity": "IAPONLY",
        "Values": [{"DefaultValue": 1.05, "MaxValue": 1.1, "ConvertDescriptionPercentage": true},
                   {"DefaultValue": 1.05, "MaxValue": 1.10004, "ConvertDescriptionPercentage": true, "SubtractFromPercentages": false},
                   {"DefaultValue": 3, "MaxValue": 2}],
        "ValueTitleLocalizations": ["PARTS_VALUE_BONUS", "PARTS_VALUE_RANGE", "PARTS_VALUE_DURATION"],
        "StatModifiers": [{"UpgradeType": "NITRO", "DefaultValue": 1.02, "MaxValue": 1.04}]})");
    const Ref<PartDef> part = Assets::Load<PartDef>("Parts/Sample");

    std::vector<std::string> rows;
    for (const StatRowContent& row : part->GetEffectDescription(0, 1))
        rows.push_back(fmt::format("{} {:.2f} {:+}{}", row.Title, row.Value, row.Increase, row.Percentage ? " %" : ""));

    EXPECT_THAT(rows,
                ElementsAre("Bonus 0.05 +0.05 %", "Range 1.05 +0.05 %", "Duration 3.00 -1", "Boost 0.02 +0.02 %"));
    EXPECT_EQ(part->GetValue(1, 3), 1);
    EXPECT_EQ(part->GetFriendlyName(), "Sample");
    EXPECT_EQ(part->GetRarityTranslation(), "COMMON");
}

TEST_F(KartData, DefinitionsAgreeWithTheGameData) {
    for (const SharedCarPart& listed : Shared::sharedData().Parts) {
        const Ref<PartDef> part = Assets::Load<PartDef>("Parts/" + listed.Name);
        ASSERT_TRUE(part) << listed.Name;
        EXPECT_EQ(part->Rarity, listed.Rarity) << listed.Name;
        EXPECT_NE(part->GetFriendlyName(), "") << listed.Name;
        EXPECT_NE(Texts::Of(part->PartDescription), "") << listed.Name;
        for (const StatRowContent& row : part->GetEffectDescription(0, 1))
            EXPECT_TRUE(!row.Title.empty() && row.Increase != 0) << listed.Name;
    }
    for (const Ref<KartDef>& kart : karts.karts) {
        EXPECT_TRUE(Shared::GetCarDef(kart->kartID)) << kart->kartID;
        EXPECT_NE(kart->GetLocalizedDescription(), "") << kart->kartID;
        for (int skin = 0; skin < std::ssize(kart->kartSkins); ++skin)
            EXPECT_TRUE(kart->GetSkinTexture(skin) && kart->GetEffectMap(skin)) << kart->GetSkinID(skin);
    }
    for (const Ref<KartCustomizationDef>& cosmetic : karts.GetAllCustomizationDefs())
        EXPECT_TRUE(karts.GetSharedCarSkin(cosmetic->skinID)) << cosmetic->skinID;
    EXPECT_EQ(karts.GetDefaultKartID(), "KART_KART");
}

TEST_F(KartData, NoKartIsBetterThanAnotherInEverything) {
    for (const Ref<KartDef>& kart : karts.karts) {
        for (const Ref<KartDef>& other : karts.karts) {
            bool hasEdge = kart == other;
            for (const KartUpgradeType stat : {SPEED, ACCELERATION, HANDLING, NITRO})
                hasEdge |= kart->kartStats->GetStat(stat, 0) > other->kartStats->GetStat(stat, 0);
            EXPECT_TRUE(hasEdge) << kart->kartID << " against " << other->kartID;
        }
    }
}

TEST_F(KartData, TheSelectionIsReadFromTheRecord) {
    const std::tuple<const char*, int, std::size_t> cases[] = {
        {R"({"KART": {"KART": "KART_BUGGY"}})", 2, 0},
        {R"({"KART": {"KART": "KART_GONE"}})", 0, 0},
        {R"({})", 0, 0},
        {R"({"KART": {"KART": []}})", 0, 1},
        {R"({"KART": 4})", 0, 1},
    };
    for (const auto& [data, index, errorCount] : cases) {
        User::Me()->UserData = Json::ParseOrThrow(data);
        karts.SetSelectedKartIndex(-1);
        EXPECT_EQ(karts.SelectedKartIndex(), index) << data;
        const std::vector<std::string> logged = TakeErrors();
        EXPECT_EQ(logged.size(), errorCount) << data;
        EXPECT_THAT(logged, testing::Each(StartsWith("initial kart select failed: ")));
    }
}

TEST_F(KartData, SelectingWritesTheRecordOnce) {
    Settings::Set("KART_ROCKETTRAIL", "TRAIL_RAINBOW");
    DecalManager::Instance()->ChangeDecal("KART_ROCKET", "DECAL_STAR");
    int changes = 0;
    User::OnUserChanged.Add(this, [&] { ++changes; });

    karts.SelectKart(99);
    karts.SelectKart("KART_ROCKET");
    karts.SelectKart("KART_GONE");

    EXPECT_EQ(changes, 1);
    EXPECT_EQ(karts.SelectedKartIndex(), 7);
    EXPECT_EQ(Record().Text(),
              R"({"KART":"KART_ROCKET","SKIN":"KART_ROCKET_SKIN_0","UPGRADESCALARS":[0.1,0.1,0.1,0.1],)"
              R"("PARTS":[],"LEVEL":1,"TRAIL":"TRAIL_RAINBOW",)"
              R"("DECALS":)" +
                  Json(DecalManager::Instance()->GetDecalJSONForKart("KART_ROCKET")).Text() + "}");
}

TEST_F(KartData, RestoringTakesTheKartPutAsideAndThenLeavesALockedOne) {
    Settings::Set("KartToRestore", "KART_FORMULA");
    karts.RestoreKart();
    EXPECT_EQ(Record()["KART"], Json("KART_FORMULA"));
    EXPECT_FALSE(Settings::Has("KartToRestore"));

    std::ranges::find(Shared::sharedData().Cars, "KART_FORMULA", &SharedCar::Name)->BlueprintCount = 9999;
    karts.RestoreKart();
    EXPECT_EQ(Record()["KART"], Json("KART_KART"));
}

TEST_F(KartData, APaintJobChangesOneKartAndMovesItsExhausts) {
    const Ref<KartDef> painted = ShownKart(), plain = ShownKart();
    const auto paintOf = [](const Ref<KartDef>& kart) {
        return kart->kartModel->shared[0]->Get<Ref<Texture>>("_MainTex");
    };
    painted->kartSkins[1]->ExhaustAlignments = {{{1, 0, 0}, {}}, {{2, 0, 0}, {}}, {{3, 0, 0}, {0, 90, 0}}};
    painted->kartSkins[2]->ExhaustAlignments = {{{4, 0, 0}, {}}};

    plain->UseSkin("no such paint job");
    painted->UseSkin(painted->GetSkinID(1));
    EXPECT_EQ(paintOf(plain), plain->GetSkinTexture(0));
    EXPECT_EQ(paintOf(painted), painted->GetSkinTexture(1));
    ASSERT_EQ(painted->ExhaustParents.size(), 3u);
    EXPECT_NEAR(painted->violetBoost->Child(2)->transform->LocalEuler().y, 90, 0.01);

    painted->UseSkin(painted->GetSkinID(2));
    ASSERT_EQ(painted->blueBoost->ChildCount(), 1);
    EXPECT_EQ(painted->ExhaustParents.at(0)->transform->LocalPosition().x, 4);
}

TEST_F(KartData, APaintJobTellsItsPriceAndWhetherNewPlayersMeetIt) {
    ASSERT_TRUE(Shared::IsSharedLoaded());
    const SharedCarSkin listed = Shared::GetCarDef("KART_BUGGY")->Skins.at(1);
    EXPECT_EQ(Shared::GetCarSkinList("KART_BUGGY").at(1), listed.Name);
    EXPECT_EQ(Shared::GetSkinPrice("KART_BUGGY", listed.Name), listed.Price);
    EXPECT_EQ(Shared::GetSkinPrice("KART_KART", listed.Name), 0);
    EXPECT_THAT(Shared::GetCarSkinList("KART_GONE"), testing::IsEmpty());
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("GetSkinPrice error"), StartsWith("GetCarSkinList error")));

    for (const bool included : {true, false}) {
        karts.GetKart(2)->kartSkins[1]->IncludedInFtue = included;
        EXPECT_EQ(karts.IsKartSkinIncludedInFTUE(karts.GetKart(2)->GetSkinID(1)), included);
    }
    EXPECT_FALSE(karts.IsKartSkinIncludedInFTUE("no such paint job"));
}

TEST_F(KartData, ChanceLeavesOutTheLastPaintJobAndTheEmptyDecal) {
    const Ref<KartDef> kart = karts.GetKart(0);
    std::set<int> skins, decals;
    for (int draw = 0; draw < 200; ++draw) {
        skins.insert(kart->GetSkinIndex(kart->GetRandomSkinID()));
        decals.insert(kart->GetDecalIndex(kart->GetRandomDecalID(false)));
    }
    EXPECT_THAT(skins, ElementsAre(0, 1, 2, 3));
    EXPECT_EQ(decals.size(), KartDef::KartDecals().size() - 1);
    EXPECT_FALSE(decals.contains(0));
}

} // namespace
