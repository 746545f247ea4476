/*
 * Lays out one league's stretch of the trophy road and the ground beneath it, and shows the
 * player's record on both. `Set` must come first: it fixes the range of trophies, and the markings
 * turn that into the width by which the ground is laid and the signs and marker are placed.
 * `ShowProgress` can then follow any change of rating, as it leaves that layout alone.
 * `PrepareBetween` fetches the large pictures bit by bit as the view nears them.
 */
#include "progression/leagues/LeagueItemHelper.h"

#include "backend/FindBy.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/RichTextExtensions.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/layout/LayoutItem.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "progression/leagues/ArenaRewardHelper.h"
#include "progression/leagues/LeagueManager.h"

namespace {

int LastRewardRank() {
    int last = 0;
    for (const SharedLeagueReward& reward : Shared::sharedData().LeagueRewards)
        last = std::max(last, reward.TrophyCount);
    return last;
}

/// As many tiles as come nearest to their own width, which the row then stretches to fit.
void LayTiles(RowPool& tiles, float length) {
    const float tileWidth = tiles.rowTemplate->Get<RectTransform>()->SizeDelta().x;
    tiles.Clear();
    // A length of 1000 with tiles 300 wide gives 3.33, so 3 tiles; a length under half a tile
    // still gets one.
    for (int count = std::max(int(Round(length / tileWidth)), 1); count > 0; --count)
        tiles.Add();
}

} // namespace

void LeagueGround::Describe(Description<LeagueGround>& d) {
    d.Field("landscapes", &LeagueGround::landscapes);
    d.Field("runOut", &LeagueGround::runOut);
    d.Field("tiles", &LeagueGround::tiles, Mark::Required);
    d.Field("landTiles", &LeagueGround::landTiles);
    d.Field("roadTiles", &LeagueGround::roadTiles);
    d.Field("progressBar", &LeagueGround::progressBar, Mark::Required);
    d.Field("progressBarBest", &LeagueGround::progressBarBest, Mark::Required);
}

void LeagueGround::Lay(const League& league, float width, bool isFirst, bool isLast) {
    // Only the road's outer ends run on. With the default of 600, a first league 2200 wide gets
    // tiles over 2800, starting 600 to the left of it.
    const float before = isFirst ? runOut : 0;
    const float after = isLast ? runOut : 0;
    Get<LayoutItem>()->SetLeast({width, -1});
    tiles->SetOffsets({-before, 0}, {after, 0});
    LayTiles(landTiles, before + width + after);
    LayTiles(roadTiles, before + width + after);

    // Only the path is kept, for `LoadLandscape` to fetch later. A league that the game data
    // lacks, or whose icon has no entry, takes the first path, so `landscapes` must not be empty.
    const SharedLeague* shared = FindBy(Shared::sharedData().Leagues, &SharedLeague::ID, league.leagueID);
    const std::string* landscape = shared ? landscapes.Find(shared->Icon) : nullptr;
    dueLandscape = landscape ? *landscape : landscapes.begin()->second;
}

bool LeagueGround::LoadLandscape() {
    if (dueLandscape.empty())
        return false;
    // Taking the path out marks the picture as fetched, so later calls return false until `Lay`
    // sets a path again for the new tiles it makes.
    const Ref<Sprite> landscape = Assets::Load<Sprite>(std::exchange(dueLandscape, {}));
    for (const Ref<SceneObject>& tile : landTiles.Rows())
        tile->Get<Image>()->SetSprite(landscape);
    return true;
}

void LeagueGround::ShowProgress(float now, float best) {
    progressBar->SetFill(now);
    progressBarBest->SetFill(best);
}

void LeagueItemHelper::StepSize::Describe(Description<StepSize>& d) {
    d.Field("upTo", &StepSize::upTo);
    d.Field("step", &StepSize::step);
}

void LeagueItemHelper::Describe(Description<LeagueItemHelper>& d) {
    d.Field("rankStepSizes", &LeagueItemHelper::rankStepSizes);
    d.Field("stepWidth", &LeagueItemHelper::stepWidth);
    d.Field("dividers", &LeagueItemHelper::dividers);
    d.Field("rewards", &LeagueItemHelper::rewards);
    d.Field("leagueName", &LeagueItemHelper::leagueName, Mark::Required);
    d.Field("ownIcon", &LeagueItemHelper::ownIcon, Mark::Required);
    d.Field("nextLeagueElements", &LeagueItemHelper::nextLeagueElements, Mark::Required);
    d.Field("leagueIcon", &LeagueItemHelper::leagueIcon, Mark::Required);
    d.Field("leagueIconRank", &LeagueItemHelper::leagueIconRank, Mark::Required);
    d.Field("startRank", &LeagueItemHelper::startRank, Mark::Required);
    d.Field("currentRankElement", &LeagueItemHelper::currentRankElement, Mark::Required);
    d.Field("currentKart", &LeagueItemHelper::currentKart, Mark::Required);
    d.Field("currentRankText", &LeagueItemHelper::currentRankText, Mark::Required);
}

void LeagueItemHelper::Set(const League& league, const League* nextLeague, const Ref<LeagueGround>& itsGround) {
    LeagueManager& leagues = *LeagueManager::Instance();
    ground = itsGround;
    start = league.startRank;
    // The last reward may lie below the last league's start, and the range must not run backwards
    // then.
    end = nextLeague ? nextLeague->startRank : std::max(start, LastRewardRank());
    leagueIndex = leagues.GetLeagueIndex(start);

    leagueName->SetText(leagues.GetLeagueName(start));
    ownIcon->SetSprite(league.leagueIcon);
    ShowMarkings(nextLeague != nullptr);
    ground->Lay(league, width, leagueIndex == 0, !nextLeague);
    ShowNextLeague(nextLeague);
    ShowRewards();
}

void LeagueItemHelper::ShowProgress() {
    ground->ShowProgress(ShareAt(User::Me()->SkillRating), ShareAt(User::BestSkillRating()));
    ShowMarker();
    for (const Ref<SceneObject>& sign : rewards.Rows())
        sign->Get<ArenaRewardHelper>()->ShowState();
}

bool LeagueItemHelper::PrepareBetween(float left, float right) {
    if (left < width && right > 0 && ground->LoadLandscape())
        return true;
    // `any_of` stops at the first sign that had to fetch, so the signs after it keep their state
    // until a later call. A landscape fetched above puts off all the signs in the same way.
    return std::ranges::any_of(rewards.Rows(), [&](const Ref<SceneObject>& sign) {
        ArenaRewardHelper& reward = *sign->Get<ArenaRewardHelper>();
        const float place = PlaceOf(reward.Rank());
        return reward.SetNearScreen(place > left && place < right);
    });
}

float LeagueItemHelper::ShareAt(int rank) const {
    return InverseLerp(float(start), float(end), float(rank));
}

void LeagueItemHelper::Place(const SceneObject& piece, int rank) const {
    RectTransform& rect = *piece.Get<RectTransform>();
    rect.SetAnchoredPosition({PlaceOf(rank), rect.AnchoredPosition().y});
}

int LeagueItemHelper::StepSizeAtEnd() const {
    // The first match counts, hence the ascending order. With 100 up to 1000 and 200 up to 3000,
    // an end of 1000 gives 100 and one of 1200 gives 200. Beyond the last size it is 0, which
    // means no markings.
    for (const StepSize& size : rankStepSizes)
        if (size.upTo >= end)
            return size.step;
    return 0;
}

void LeagueItemHelper::ShowMarkings(bool hasNextLeague) {
    const int step = StepSizeAtEnd();
    // From 400 to 1000 by 200 makes 3 steps, so at 220 each the width is 660 and the marking for
    // 600 stands at 220. A remainder is dropped: 0 to 500 by 200 makes 2 steps, with 400 at 352 of
    // 440.
    const int count = step > 0 ? (end - start) / step : 0;
    width = float(std::max(count, 1)) * stepWidth;
    Get<LayoutItem>()->SetLeast({width, -1});

    dividers.Clear();
    for (int i = 1; i <= count; ++i) {
        const int rank = start + i * step;
        // The next league's badge stands there.
        if (rank == end && hasNextLeague)
            break;
        const Ref<SceneObject> divider = dividers.Add();
        RichTextExtensions::SetCurrencyText(*divider->InChildren<Text>(), rank);
        Place(*divider, rank);
    }
}

void LeagueItemHelper::ShowNextLeague(const League* nextLeague) {
    nextLeagueElements->SetActive(nextLeague != nullptr);
    if (!nextLeague)
        return;
    leagueIcon->SetSprite(nextLeague->leagueIcon);
    // `end` is the next league's start, so looking it up finds that league and not this one.
    leagueIconRank->SetText(LeagueManager::Instance()->GetLeagueNumber(end));
    RichTextExtensions::SetCurrencyText(*startRank, end);
}

void LeagueItemHelper::ShowMarker() {
    const int rank = User::Me()->SkillRating;
    // A count on a border belongs to the higher league here, so the marker stands at that league's
    // left end, although the sign on the border is the lower league's.
    const bool isPlayersLeague = LeagueManager::Instance()->GetLeagueIndex(rank) == leagueIndex;
    currentRankElement->SetActive(isPlayersLeague);
    if (!isPlayersLeague)
        return;
    Place(*currentRankElement, rank);
    currentKart->SetSprite(KartManager::Instance()->GetSelectedKart()->kartIcon);
    RichTextExtensions::SetCurrencyText(*currentRankText, rank);
}

void LeagueItemHelper::ShowRewards() {
    rewards.Clear();
    for (const SharedLeagueReward& reward : Shared::sharedData().LeagueRewards) {
        // A reward on the lower border has its sign in the league before. The first league has
        // none before it, so it also takes rewards at or below its start, which stand at its left
        // end.
        if ((reward.TrophyCount <= start && leagueIndex > 0) || reward.TrophyCount > end)
            continue;
        const Ref<ArenaRewardHelper> item = rewards.Add<ArenaRewardHelper>();
        item->Set(reward);
        Place(*item->object, reward.TrophyCount);
    }
}
