#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <optional>
#include <vector>

class Image;
class ProfileAreaReward;
class Sprite;
class Text;
struct SharedLeagueReward;

/// The header of the home screen: the player's name, trophies and league, and the way through that league. Trophies
/// that were won since it was last seen it holds back, until the home screen has flown them in.
class ProfileItem : public Component {
public:
    /// The most trophies that it has shown in this run; nothing before its first showing.
    static inline std::optional<int> oldSkillRating;

    /// The trophies at the two ends of a bar.
    struct Stretch {
        int start = 0, end = 0;
    };

    static void Describe(Description<ProfileItem>& d);
    /// Of the bar that shows the way through the league of this rating.
    static Stretch StretchOf(int rating);

    void OnEnable() override;
    void OnDisable() override;

    /// True if there is a gain: then it shows the old count, and soon asks the home screen for the animation.
    bool Refresh();
    static bool ShouldAnimate();
    /// A gain is on its way into the header, or will be in a moment.
    static bool AreTrophiesFlying();
    /// Shows the record as it is, unless a gain is about to be flown in.
    void RefreshFields();
    void SetSkillRating(int rating);
    /// A trophy has landed.
    void ScaleIcon();
    /// Draws the eye to the marker of the next reward, if there is one.
    void PlayMarkerAnimation();

    Ref<Image> trophyIcon;
    /// Tells each count that it shows.
    Event<int> onRatingShown;
    /// A gain is about to be flown in, and refreshes wait. The home screen clears it.
    bool animating = false;

private:
    Routine TrophyDelay();
    void ShowLeague(int rating, bool isRewardWaiting);
    void ShowRewardMarker(const SharedLeagueReward* reward, Stretch stretch);
    Ref<Sprite> MarkerSprite(const SharedLeagueReward& reward) const;

    Ref<Text> Username, Rank, leagueName, rankNumberField;
    Ref<Image> rankIcon, rankProgress, rankProgressBest;
    std::vector<Ref<SceneObject>> ftueElements;
    /// A child of the bar.
    Ref<ProfileAreaReward> rewardMarker;
    Ref<SceneObject> rewardIndicator;
    Ref<Sprite> coinSprite, gemSprite;

    Listener popupListener;
};
