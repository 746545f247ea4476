/*
 * Once a second, averages the receive latency of the other online players' karts and picks one of
 * three sprites for it. In every frame it also hands the time left in the race to ShowTimeLeft,
 * which shows it only in the last ten seconds. Both Show methods work from the number they are
 * given and don't depend on the timer in OnFrame.
 */
#include "race/ui/OnlineRaceDisplay.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "net/game/GameHelper.h"
#include "net/game/MultiplayerCar.h"
#include "net/room/Player.h"
#include "race/core/RaceController.h"
#include "race/ui/UIController.h"

#include <fmt/format.h>

namespace {

float AverageLatency() {
    float sum = 0;
    float karts = 0;
    for (const std::shared_ptr<Player>& member : GameHelper::Instance()->GetCurrentRoomPlayers()) {
        // The latency is read from the kart, so a member without one has to be passed over first.
        if (!member->IsOtherOnlinePlayer() || !member->Kart())
            continue;
        sum += static_cast<float>(member->Kart()->Get<MultiplayerCar>()->GetReceiveLatency());
        ++karts;
    }
    // With nobody to measure the result is 0, which ShowLatency shows as a good connection.
    return karts > 0 ? sum / karts : 0;
}

} // namespace

void OnlineRaceDisplay::Describe(Description<OnlineRaceDisplay>& d) {
    d.Field("connectionIndicator", &OnlineRaceDisplay::connectionIndicator, Mark::Required);
    d.Field("badConnection", &OnlineRaceDisplay::badConnection);
    d.Field("mediumConnection", &OnlineRaceDisplay::mediumConnection);
    d.Field("goodConnection", &OnlineRaceDisplay::goodConnection);
    d.Field("timeLeftIndicator", &OnlineRaceDisplay::timeLeftIndicator, Mark::Required);
}

void OnlineRaceDisplay::OnFrame() {
    updateConnectionTimer += Time::Delta();
    if (updateConnectionTimer >= 1) {
        updateConnectionTimer = 0;
        ShowLatency(AverageLatency());
    }
    ShowTimeLeft(RaceController::Instance()->RaceTimeLeft());
}

void OnlineRaceDisplay::ShowLatency(float milliseconds) {
    // 249 is good, 250 is already medium, and 500 is bad.
    if (milliseconds < 250)
        connectionIndicator->SetSprite(goodConnection);
    else
        connectionIndicator->SetSprite(milliseconds < 500 ? mediumConnection : badConnection);
}

void OnlineRaceDisplay::ShowTimeLeft(float seconds) {
    const bool shown = seconds >= 0 && seconds < 10;
    timeLeftIndicator->object->Parent()->SetActive(shown);
    if (!shown)
        return;
    // Cut off, not rounded: 9.87 seconds become 98 tenths and are shown as 9.8.
    const int tenths = static_cast<int>(seconds * 10);
    timeLeftIndicator->SetText(
        fmt::format("{} {}.{} {}", Texts::Of("UI_RACE_ENDS_IN"), tenths / 10, tenths % 10, Texts::Of("UI_SECONDS")));
    // Repeated in every frame of the last seconds; nothing in this class switches the button on
    // again.
    UIController::Instance()->resetButton->SetActive(false);
}
