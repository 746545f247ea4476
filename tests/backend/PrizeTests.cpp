/*
 * Checks that what the server can hand out agrees with the content that displays it. A ServerWorld
 * supplies the balance data and grants chests to a copy of its new player, and the rewards that
 * pile up in that account are then looked up in the game's own managers. The last test goes the
 * other way: it starts from the career maps and the ghosts and looks for the server's matching
 * one-time claims. A change to a chest, an item or a map therefore has to be made on both sides.
 */
#include "backend/FindBy.h"
#include "backend/data/Shared.h"
#include "economy/chests/ChestManager.h"
#include "economy/currencies/CurrencyManager.h"
#include "engine/documents/Texts.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"
#include "kart/physics/PartHelper.h"
#include "localserver/economy/Loot.h"
#include "localserver/store/Transaction.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterCustomizationDef.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "presentation/emotes/VanityAction.h"
#include "presentation/emotes/VanityActionManager.h"
#include "progression/career/CareerDefs.h"
#include "progression/leagues/LeagueManager.h"
#include "race/core/LevelManager.h"
#include "race/core/TimeTrialTrackDef.h"
#include "race/core/TrackDef.h"
#include "race/menus/TimeTrialStanding.h"
#include "social/leaderboards/HighscoreItem.h"
#include "support/GameTest.h"

#include <map>
#include <set>

namespace {

using testing::_, testing::AllOf, testing::Each, testing::FieldsAre, testing::HasSubstr, testing::IsEmpty, testing::Not,
    testing::NotNull, testing::Pair, testing::SizeIs, testing::UnorderedElementsAreArray;

/// What the server hands out, beside the content that shows it. After a failure, tools/balance/make.py may have to run.
class Prizes : public GameTest {
protected:
    // A failed assertion in SetUp keeps the test body from running, so the bodies use the
    // managers' instances without checking them first.
    void SetUp() override { ASSERT_TRUE(OpenScene("mainmenu")); }

    // Rewards are added to the account passed in, so a caller that wants those of one chest alone
    // must start with a fresh copy.
    void Open(const std::string& chest, Account& player) {
        Transaction transaction(world);
        Loot::Grant(transaction, player, chest, "test");
    }

    // Texts::Of gives back the key itself when there is no text for it, which is why an equal
    // result counts as untranslated.
    static bool IsTranslated(const std::string& key) { return !key.empty() && Texts::Of(key) != key; }

    static Ref<KartCustomizationDef> KartLook(const std::string& id) {
        for (const Ref<KartCustomizationDef>& look : KartManager::Instance()->GetAllCustomizationDefs())
            if (look->skinID == id)
                return look;
        return {};
    }

    // Each case tests the pointer before it reads a field, so an unknown id gives false. Emotes
    // and karts also compare the id, so that a definition returned in place of the right one does
    // not pass. Emotes need no translated name. Any type without its own case is looked up as a
    // kart.
    static bool HasPictureAndName(const BackendReward& reward) {
        using enum RewardType;
        const std::string& id = reward.TypeInfo;
        switch (reward.Type) {
        case CURRENCY: {
            const Ref<CurrencyDef> currency = CurrencyManager::Instance()->GetCurrencyDef(id);
            return currency && currency->CurrencyIcon && IsTranslated(currency->LocalizationKey);
        }
        case PART: {
            const Ref<PartDef> part = PartHelper::Instance()->GetPart(id);
            return part && part->Icon && IsTranslated(part->FriendlyName);
        }
        case SKIN: {
            const Ref<CharacterCustomizationDef> item = CharacterBuilder::Instance()->GetCharacterCustomizationDef(id);
            return item && item->menuIcon && IsTranslated(item->friendlyName);
        }
        case CAR_SKIN: {
            const Ref<KartCustomizationDef> look = KartLook(id);
            return look && look->icon && IsTranslated(look->friendlyNameTranslationKey);
        }
        case EMOTE: {
            const Ref<VanityAction> emote = VanityActionManager::Instance()->GetEmoteDef(id);
            return emote && emote->Id == id && emote->ActionSprite;
        }
        default: {
            const Ref<KartDef> kart = KartManager::Instance()->GetKartDef(id);
            return kart && kart->kartID == id && kart->kartIcon && IsTranslated(kart->friendlyName);
        }
        }
    }

    ServerWorld world{ScratchFolder(), 1};
    // Must stay below `world`: members are initialised in the order of their declaration, and this
    // one refers into it.
    const SharedData& data = world.Data();
};

} // namespace

TEST_F(Prizes, EveryChestLeagueAndRewardHasItsPictureAndItsText) {
    const ChestManager& looks = *ChestManager::Instance();
    for (const SharedChestType& chest : data.ChestTypes) {
        SCOPED_TRACE(chest.Name);
        EXPECT_EQ(looks.GetChestVisuals(chest.Name)->ID, chest.ChestVisuals);
        EXPECT_TRUE(looks.GetChestSprite(chest.Name));
        EXPECT_THAT(looks.GetInfoText(chest.Name), AllOf(Not(IsEmpty()), Not(HasSubstr("_"))));
        Account player = world.newPlayer;
        Open(chest.Name, player);
        EXPECT_THAT(player.Rewards, Not(IsEmpty()));
        for (const BackendReward& reward : player.Rewards)
            EXPECT_TRUE(HasPictureAndName(reward)) << reward.TypeInfo;
    }

    // A name without a picture gets that of another.
    LeagueManager& leagues = *LeagueManager::Instance();
    // Names are grouped by the picture they get. Two names with the same sprite land in one set of
    // size 2 and fail the last check, and a name with no sprite at all shows up under null.
    // Leagues and reward steps share the map, so they may not share a picture either.
    std::map<const Sprite*, std::set<std::string>> names;
    for (const SharedLeague& league : data.Leagues) {
        names[leagues.GetLeagueIcon(league.Icon).Get()].insert(league.Icon);
        EXPECT_THAT(leagues.GetLeagueName(int(league.StartRank)), AllOf(Not(IsEmpty()), Not(HasSubstr("_"))));
    }
    for (const SharedLeagueReward& step : data.LeagueRewards)
        names[leagues.GetLeagueRewardSprite(step.Sprite).Get()].insert(step.Sprite);
    EXPECT_THAT(names, Each(Pair(NotNull(), SizeIs(1))));
}

TEST_F(Prizes, AllThatIsLockedComesFromTheRoadOrFromRaces) {
    Account player = world.newPlayer;
    for (const SharedLeagueReward& step : data.LeagueRewards)
        if (!step.ItemID.empty())
            Open(step.ItemID, player);
    // The drops are random, so the race chests are opened often enough for each item to turn up.
    // Fewer rounds could leave a rare one out and fail the checks below.
    for (int round = 0; round < 400; ++round)
        for (const std::string& chest : data.Settings.Matchmaking.ChestNames)
            Open(chest, player);
    for (const BackendReward& reward : player.Rewards)
        EXPECT_TRUE(HasPictureAndName(reward)) << reward.TypeInfo;

    EXPECT_THAT(NamesOf(player.Parts), UnorderedElementsAreArray(NamesOf(data.Parts)));
    EXPECT_EQ(player.GetCars(), NamesOf(data.Cars));
    // Skins, trails and decals are all kept in the kart's Skins. A count of exactly 1 also rules
    // out that a look is given twice.
    for (const SharedCar& kart : data.Cars)
        for (const auto& looks : {kart.Skins, data.CarCustomizationDefs.Trails, data.CarCustomizationDefs.Decals})
            for (const SharedCarSkin& look : looks)
                EXPECT_TRUE(look.AlwaysUnlocked || std::ranges::count(player.Kart(kart.Name).Skins, look.Name) == 1)
                    << look.Name << " on " << kart.Name;

    // The negated flag is compared as a number: a locked item must have been won exactly once (1),
    // and one that is always unlocked must not be given out at all (0).
    const auto expectWon = [&](const auto& items) {
        for (const auto& item : items)
            EXPECT_EQ(std::ranges::count(player.CharacterPieces, item->name), !item->alwaysUnlocked) << item->name;
    };
    const CharacterBuilder& builder = *CharacterBuilder::Instance();
    expectWon(builder.GetCharacterPieces());
    expectWon(builder.GetAccessories());
    expectWon(builder.GetCharacterSkins());
    expectWon(builder.GetHairColors());
    for (const Ref<VanityAction>& emote : VanityActionManager::Instance()->vanityActions)
        EXPECT_EQ(std::ranges::count(player.Emotes, emote->Id), !emote->AlwaysUnlocked) << emote->Id;
}

TEST_F(Prizes, TheServerKnowsTheCareersMapsAndTheGhostsTimes) {
    // Without a claim the failure is recorded and an empty claim returned, so the callers can go
    // on matching fields and the remaining rewards are still checked.
    const auto claimOf = [&](const std::string& chest) {
        const OnetimeClaim* claim = FindBy(world.balance.Claims, &OnetimeClaim::Chest, chest);
        EXPECT_TRUE(claim && Shared::GetChestDef(chest)) << chest;
        return claim ? *claim : OnetimeClaim{};
    };
    for (int index = 0; const Ref<CareerCupDef>& cup : LevelManager::Instance()->CareerCups) {
        EXPECT_EQ(world.balance.CupSizes.at(index), cup->careerLevelDefs.size());
        // Levels and medals are passed by value, so each branch keeps only what lies on its own
        // way from the root. Level 0, a lock for 3 medals, level 1 and then a reward must give a
        // claim with levels {0, 1} and 3 medals. Of several locks the highest counts. The map must
        // have no cycles, or the walk would not end.
        const std::function<void(int, std::vector<int>, int)> walk = [&](int at, std::vector<int> levels, int medals) {
            const NodeData& node = cup->nodeDatas.at(at);
            if (node.type == NodeType::LEVEL)
                levels.push_back(node.levelNodeIndex);
            if (node.type == NodeType::LOCK)
                medals = std::max(medals, node.lockRequiredMedals);
            if (node.type == NodeType::REWARD)
                EXPECT_THAT(claimOf(node.rewardID), FieldsAre(_, "career", index, levels, medals, _, _));
            for (const int child : node.childNodeIndices)
                walk(child, levels, medals);
        };
        if (!cup->nodeDatas.empty())
            walk(0, {}, 0);
        ++index;
    }

    for (const SharedLevel& level : data.Levels) {
        // The score must be in place before the standing is built. The loop below takes the
        // entries from 1 on as ghosts, which holds only while this low score puts the player in
        // entry 0.
        User::Me()->Highscores = {{.Leaderboard = level.LevelName, .Score = 2}};
        LevelManager::Instance()->SelectLevel(level.LevelName);
        const TimeTrialStanding standing(*LevelManager::Instance()->SelectedLevel());
        for (int ghost = 1; ghost < std::ssize(standing.entries); ++ghost)
            EXPECT_THAT(claimOf(standing.GhostOfEntry(ghost).RewardChest),
                        FieldsAre(_, "timetrial", _, _, _, level.LevelName, standing.entries[ghost]->Score));
    }
}
