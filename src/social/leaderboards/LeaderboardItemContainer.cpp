/*
 * Shows one leaderboard entry in a row and answers taps on it. SetData stores the entry and
 * derives texts and colours from it; the two click handlers later work on that stored entry, so
 * they do nothing before the first SetData.
 */
#include "social/leaderboards/LeaderboardItemContainer.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "net/transport/NetUtils.h"
#include "race/ghosts/GhostPopupHelper.h"
#include "social/leaderboards/HighscoreItem.h"
#include "social/profile/NameColorer.h"
#include "social/profile/ProfileMenuController.h"
#include "ui/popups/PopupManager.h"

namespace {

std::string ShownScore(const HighscoreItem& entry) {
    // Has to come before the test of the score, since a trophy entry carries -1 there and would
    // end up as dashes.
    if (entry.HighscoreType == LeaderboardType::SKILL_RATING)
        return std::to_string(entry.User->SkillRating);
    return entry.Score > 0 ? NetUtils::HumanTime(entry.Score) : "--:--:--";
}

} // namespace

void LeaderboardItemContainer::Describe(Description<LeaderboardItemContainer>& d) {
    using Self = LeaderboardItemContainer;
    d.Field("position", &Self::position, Mark::Required);
    d.Field("name", &Self::name, Mark::Required);
    d.Field("time", &Self::time, Mark::Required);
    d.Field("positionImage", &Self::positionImage, Mark::Required);
    d.Field("bgImage", &Self::bgImage, Mark::Required);
    d.Field("positionColors", &Self::positionColors);
    d.Field("playerTint", &Self::playerTint);
    d.Field("otherTint", &Self::otherTint);
    d.Method("OnClick", &Self::OnClick);
    d.Method("OnClickTopPlayer", &Self::OnClickTopPlayer);
}

void LeaderboardItemContainer::SetData(const std::shared_ptr<HighscoreItem>& entry) {
    data = entry;
    // A ghost that comes with the game has the id 0, and so has a player who was never online.
    const bool isOwn = data->User == User::Me() || (data->User->Id != 0 && data->User->Id == User::Me()->Id);
    bgImage->SetColor(isOwn ? playerTint : otherTint);
    name->SetText(data->User->Username);
    name->Get<NameColorer>()->RefreshColor(*data->User);
    time->SetText(ShownScore(*data));

    const int place = data->Position;
    // A place of -1 gives "-", a place of 3 gives "3. ".
    position->SetText(place < 0 ? "-" : fmt::format("{}. ", place));
    // The place itself is the index. With five colours, places 1 to 4 take indices 1 to 4, while
    // place 5 and an unlisted -1 take the last. The vector must therefore hold at least one
    // colour.
    positionImage->SetColor(place >= 0 && place < std::ssize(positionColors) ? positionColors[place]
                                                                             : positionColors.back());
}

void LeaderboardItemContainer::OnClick() {
    // The ghost of a time that still waits to be posted can't be fetched.
    if (!data || !data->HasTime() || (data->Id == 0 && !data->HasMetadata()))
        return;
    // The lambda keeps its own pointer to the entry, so the popup gets the one that was tapped
    // even if SetData gives this row another meanwhile.
    PopupManager::Instance()->OpenPopup("GhostPopup", [entry = data](const Ref<PopupController>& popup) {
        popup->SetHeader(Texts::Of("CHARACTER_GHOST")).SetContentText(Texts::Of("POPUP_TITLE_GHOST_RACE"));
        popup->Get<GhostPopupHelper>()->SetData(entry);
    });
}

void LeaderboardItemContainer::OnClickTopPlayer() {
    // The callback ignores its argument and opens the TopPlayers popup either way.
    if (data)
        ProfileMenuController::FetchAndShow(data->User->Id,
                                            [](bool) { PopupManager::Instance()->OpenPopup("TopPlayers"); });
}
