#pragma once

#include "backend/data/SharedProgression.h"
#include "core/SingletonBehaviour.h"
#include "engine/base/OrderedMap.h"

#include <string>
#include <vector>

class Sprite;

/// A band of trophy counts.
struct League {
    int startRank = 0;
    int endRank = 0;
    /// The key of its name is "RANK_" and this.
    std::string leagueID;
    std::string friendlyName;
    Ref<Sprite> leagueIcon;
};

/// Tells what a number of trophies, a "rank", stands for: its league, its tracks and its place on the trophy road. It
/// also notices when the player climbs.
class LeagueManager : public SingletonBehaviour<LeagueManager> {
public:
    /// What `GetLastUnlockedLevel` calls the step that unlocks mirrored tracks.
    static constexpr const char* mirroredLevel = "Mirrored";

    /// Tells the index of the new league, unless an earlier climb is still to be shown.
    static inline Event<int> OnLeagueUp;

    static void Describe(Description<LeagueManager>& d);

    void OnAwake() override;

    /// From the lowest up. They are made from the game data that is there when they are first asked for.
    const std::vector<League>& GetLeagues();
    /// The first league for a rank below all.
    int GetLeagueIndex(int rank);
    const League& GetLeague(int rank) { return GetLeagues().at(GetLeagueIndex(rank)); }
    bool IsLastLeague(int index) { return index >= std::ssize(GetLeagues()) - 1; }
    std::string GetLeagueName(int rank);
    Ref<Sprite> GetLeagueIcon(int rank);
    Ref<Sprite> GetLeagueIcon(std::string_view iconID) const;
    /// The number that stands on the league's icon. A league whose name is one word has none, nor have the highest.
    std::string GetLeagueIconRank(int rank);
    /// What follows the first word of the league's name, or the whole of a name of one word. The leagues of masters and
    /// of the elite have none.
    std::string GetLeagueNumber(int rank);

    static SharedLevel GetLastUnlockedLevel(int rank);
    /// Where the stretch of the trophy road begins that ends at or beyond `rank`.
    static int GetPreviousRewardRank(int rank);
    /// The step has a chest, and the player hasn't fetched it.
    static bool IsUnclaimed(const SharedLeagueReward& reward);
    /// A step without a chest is done with once it is reached. The last one when all are done with.
    static SharedLeagueReward GetNextUnclaimedReward();
    /// The first icon for a name that has none.
    Ref<Sprite> GetLeagueRewardSprite(std::string_view rewardName) const;

    /// Each is cleared by the screen that shows it.
    bool HasNewLeague = false;
    bool HasNewLevel = false;

private:
    void InitLeagues();
    bool IsBelowAllLeagues(int rank) { return rank < GetLeagues().at(0).startRank; }
    void OnSkillRatingChanged(int previousRank, int newRank);

    OrderedMap<std::string, Ref<Sprite>> leagueIcons, leagueRewardIcons;
    Ref<Sprite> defaultIcon;
    std::vector<League> leagues;
};
