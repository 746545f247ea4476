#include "services/ads/AdSubject.h"

#include "backend/player/User.h"
#include "engine/assets/Content.h"
#include "engine/base/Random.h"
#include "engine/documents/Texts.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "race/core/LevelManager.h"

#include <algorithm>
#include <vector>

namespace {

struct Candidate {
    AdSubject subject;
    bool isTried = false;
};

std::string PictureOf(const std::string& id) {
    return fmt::format("Ui/Ads/{}.jpg", id);
}

std::vector<Candidate> Candidates() {
    std::vector<Candidate> all;
    const User& me = *User::Me();
    for (const Ref<KartDef>& kart : KartManager::Instance()->karts)
        all.push_back({{PictureOf(kart->kartID), kart->GetLocalizedName(), kart->GetLocalizedDescription()},
                       me.IsUnlocked(kart->kartID)});
    for (const Ref<TrackDef>& track : LevelManager::Instance()->Levels)
        all.push_back({{PictureOf(track->trackID), Texts::Of(track->friendlyName), Texts::Of("AD_TRACK")},
                       me.GetHighscore(track->trackID) != nullptr});
    std::erase_if(all, [](const Candidate& each) { return !Content::Exists(each.subject.picture); });
    return all;
}

} // namespace

AdSubject AdSubject::Next(bool isPersonalized) {
    // Each run begins with another one.
    static std::size_t turn = Random::looks.Int(0, 1000);
    std::vector<Candidate> choice = Candidates();
    if (isPersonalized && !std::ranges::all_of(choice, &Candidate::isTried))
        std::erase_if(choice, &Candidate::isTried);
    return choice.at(turn++ % choice.size()).subject;
}
