#include "matchmaking/party/PartyHelper.h"

#include "backend/FindBy.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/documents/Texts.h"
#include "engine/math/Math.h"
#include "engine/time/Time.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestUtility.h"
#include "services/notifications/LocalNotificationSender.h"

#include <algorithm>

namespace {

constexpr int minutesAnHour = 60, hoursADay = 24;
constexpr double secondsOfNotice = 2 * hoursADay * minutesAnHour * 60;

/// The id of the party that was running at the last look.
std::string lastSeen;

template<class Test>
const Party* FindParty(Test test) {
    const std::vector<Party>& parties = Shared::sharedData().PartySettings.Parties;
    const auto found = std::ranges::find_if(parties, test);
    return found == parties.end() ? nullptr : &*found;
}

} // namespace

const Party* PartyHelper::GetCurrentParty() {
    const Party* running =
        FindParty([now = Time::UtcNow()](const Party& party) { return party.StartDate < now && now < party.EndDate; });
    lastSeen = running ? std::string_view(running->Id) : std::string_view();
    return running;
}

const Party* PartyHelper::CachedParty() {
    const Party* seen = FindParty([](const Party& party) { return party.Id == lastSeen; });
    return seen ? seen : GetCurrentParty();
}

const Party* PartyHelper::GetAnyPartyStartingSoon() {
    return FindParty([now = Time::UtcNow()](const Party& party) {
        return now < party.StartDate && party.StartDate < now.AddSeconds(secondsOfNotice);
    });
}

std::string PartyHelper::GetPartyTimeLeftText() {
    const Party *running = GetCurrentParty(), *starting = GetAnyPartyStartingSoon();
    if (!running && !starting)
        return {};
    if (!running)
        LocalNotificationSender::Instance()->SchedulePartyStarting = true;
    const TimeSpan left = (running ? running->EndDate : starting->StartDate) - Time::UtcNow();
    // A minute more, so that it never reads "0h 0m" while there is time left.
    const int minutes = static_cast<int>(left.TotalSeconds() / 60) + 1;
    const int hours = minutes / minutesAnHour;
    const auto text = [](int larger, std::string_view unit, int smaller, std::string_view smallerUnit) {
        return fmt::format("{}{} {}{}", larger, Texts::Of(unit), smaller, Texts::Of(smallerUnit));
    };
    return hours < hoursADay ? text(hours, "UI_TIME_HOURS", minutes % minutesAnHour, "UI_TIME_MINUTES")
                             : text(hours / hoursADay, "UI_TIME_DAYS", hours % hoursADay, "UI_TIME_HOURS");
}

Ref<QuestDef> PartyHelper::GetPartyQuestDef(std::string_view questID) {
    const std::vector<SharedQuestDef>& ofParties = Shared::sharedData().Quests.PartyQuestDefs;
    return FindBy(ofParties, &SharedQuestDef::QuestId, questID) ? QuestUtility::GetQuestDef(questID) : nullptr;
}

int PartyHelper::GetCurrentPartyChallengeIndex() {
    const Party* party = GetCurrentParty();
    const auto& progress = User::Me()->PartyProgress;
    if (!party || party->Challenges.empty() || !progress)
        return 0;
    return Clamp(progress->CurrentChallenge, 0, static_cast<int>(party->Challenges.size()) - 1);
}

int PartyHelper::GetClaimedChallengeCount() {
    const Party* party = GetCurrentParty();
    const auto& progress = User::Me()->PartyProgress;
    return party && progress && progress->PartyId == party->Id ? progress->CurrentChallenge : 0;
}

bool PartyHelper::CanClaimReward() {
    const Party* party = GetCurrentParty();
    const QuestData::QuestSlot* quest = QuestManager::GetCurrentPartyQuest();
    return party && quest && GetClaimedChallengeCount() < std::ssize(party->Challenges) &&
           quest->Progress >= quest->TargetProgress;
}
