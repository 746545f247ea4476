#include "engine/describe/Enums.h"
#include "engine/render/Texture.h"
#include "services/platform/LocalAssetPack.h"
#include "services/platform/Services.h"
#include "startup/HintManager.h"
#include "startup/assets/AssetDownloadManager.h"
#include "startup/assets/AssetManager.h"
#include "startup/assets/CommonAssetManager.h"
#include "support/GameTest.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

using AssetsByAddress = GameTest;

constexpr std::string_view hintFile = R"({"type": "HintDef", "descriptionText": "HINT_DRIFT"})";

TEST_F(AssetsByAddress, AreKeptWithoutTheirSuffixAndAFailureStaysUntilReleased) {
    EXPECT_FALSE(AssetManager::LoadByAddress<HintDef>("Late", ".json"));
    WriteContent("Late.json", hintFile);
    EXPECT_FALSE(AssetManager::LoadByAddress<HintDef>("Late", ".json"));
    EXPECT_EQ(TakeErrors().size(), 1);

    AssetManager::ReleaseAsset("Late");
    const Ref<HintDef> hint = AssetManager::LoadByAddress<HintDef>("Late", ".json");
    ASSERT_TRUE(hint);
    EXPECT_EQ(AssetManager::LoadByAddress<HintDef>("Late", ".other"), hint);
    EXPECT_FALSE(AssetManager::LoadByAddress<Texture>("Late", ".png"));
    EXPECT_EQ(TakeErrors().size(), 1);
    AssetManager::ReleaseAll();
    EXPECT_FALSE(hint);
}

TEST_F(AssetsByAddress, OfThePackCanBeLoadedAsSoonAsItsDownloadIsAnnounced) {
    WriteContent("OnDemand/Hint.json", hintFile);
    Services::assetPacks =
        std::make_shared<LocalAssetPack>(LocalAssetPack::Delivery{.bytes = 100, .seconds = 1, .failures = 10});
    AssetDownloadManager& downloads = *AssetDownloadManager::Instance();
    downloads.Start(downloads.InitialDownloadCheck());
    EXPECT_FALSE(AssetManager::LoadByAddress<HintDef>("OnDemand/Hint", ".json"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Asset pack not downloaded!")));

    int failures = 0;
    std::vector<float> progress;
    downloads.ProgressEvent.Add(this, [&](DownloadStatus) { progress.push_back(downloads.PercentageComplete()); });
    Ref<HintDef> hint;
    downloads.CompletionEvent.Add(this, [&](bool success) {
        failures += !success;
        if (success)
            hint = AssetManager::LoadByAddress<HintDef>("OnDemand/Hint", ".json");
    });
    downloads.Start(downloads.InitializeAssetSystem(true));
    ASSERT_TRUE(RunUntil([&] { return bool(hint); }));
    EXPECT_EQ(failures, 10);
    Frames(50);
    EXPECT_NEAR(downloads.DownloadTimer(), 1, 0.05);
    EXPECT_EQ(downloads.PercentageComplete(), 1);
    EXPECT_LT(progress.front(), 0.1f);

    AssetManager& assets = *AssetManager::Instance();
    EXPECT_FALSE(assets.IsInitialized());
    assets.Start(assets.CacheDependenciesRoutine());
    EXPECT_TRUE(RunUntil([&] { return assets.IsInitialized(); }));
    downloads.ClearCache();
    downloads.Start(downloads.InitialDownloadCheck());
    EXPECT_FALSE(AssetDownloadManager::IsDownloaded());
}

TEST_F(AssetsByAddress, EveryRarityHasItsLookByItsExactName) {
    const CommonAssetManager& common = *CommonAssetManager::Instance();
    for (const Rarity rarity : EnumValues<Rarity>()) {
        ASSERT_TRUE(common.GetRarityData(rarity));
        EXPECT_EQ(common.GetRarityData(EnumName(rarity)), common.GetRarityData(rarity));
        EXPECT_NE(common.GetRarityData(rarity)->RarityText(), "");
    }
    EXPECT_FALSE(common.GetRarityData("epic"));
}

} // namespace
