#pragma once

#include "core/widgets/RowPool.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Component.h"

#include <string>

class Image;
class RectTransform;
class Text;
struct League;

/// What lies under one league's stretch of the trophy road: land, asphalt and the bars of progress. It is apart from
/// the stretch, since a sign on the border of two leagues must stand in front of both their grounds.
class LeagueGround : public Component {
public:
    static void Describe(Description<LeagueGround>& d);

    void Lay(const League& league, float width, bool isFirst, bool isLast);
    /// Shares of its width: where the player is, and has been at best.
    void ShowProgress(float now, float best);
    /// Landscapes are large, and most are never scrolled to. False if it has its own already.
    bool LoadLandscape();

private:
    /// Paths of pictures, by the name of the league's icon; the first one serves all others.
    OrderedMap<std::string, std::string> landscapes;
    /// How far the tiles run on beyond the road's two ends.
    float runOut = 600;
    Ref<RectTransform> tiles;
    RowPool landTiles, roadTiles;
    Ref<Image> progressBar, progressBarBest;

    std::string dueLandscape;
};

/// One league's stretch of the trophy road: its markings and rewards, and the player's kart if it is there. What stands
/// on the border of two leagues belongs to the lower one.
class LeagueItemHelper : public Component {
public:
    /// Leagues that end at or below `upTo` have a marking every `step` trophies.
    struct StepSize {
        int upTo = 0;
        int step = 0;

        static void Describe(Description<StepSize>& d);
    };

    static void Describe(Description<LeagueItemHelper>& d);

    /// The last league has no next one, and ends with the last reward.
    void Set(const League& league, const League* nextLeague, const Ref<LeagueGround>& itsGround);
    /// All that follows the player's record: the bars, the marker and what can be claimed.
    void ShowProgress();
    /// Gets ready what lies between two places, counted from its left end. It stops at the first thing that has to be
    /// fetched, and tells of it.
    bool PrepareBetween(float left, float right);
    /// From its left end. Counts outside it lie at its ends.
    float PlaceOf(int rank) const { return width * ShareAt(rank); }

private:
    float ShareAt(int rank) const;
    int StepSizeAtEnd() const;
    void ShowMarkings(bool hasNextLeague);
    void ShowNextLeague(const League* nextLeague);
    void ShowMarker();
    void ShowRewards();
    void Place(const SceneObject& piece, int rank) const;

    /// Ascending.
    std::vector<StepSize> rankStepSizes;
    float stepWidth = 220;
    RowPool dividers, rewards;
    Ref<Text> leagueName;
    Ref<Image> ownIcon;
    Ref<SceneObject> nextLeagueElements;
    Ref<Image> leagueIcon;
    Ref<Text> leagueIconRank, startRank;
    Ref<SceneObject> currentRankElement;
    Ref<Image> currentKart;
    Ref<Text> currentRankText;

    Ref<LeagueGround> ground;
    int leagueIndex = 0;
    int start = 0, end = 0;
    float width = 0;
};
