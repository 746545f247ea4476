#include "services/ads/AdPlayer.h"

#include "core/widgets/CoversParent.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "services/ads/AdSubject.h"
#include "ui/popups/TopLayer.h"

#include <algorithm>
#include <cmath>

void AdPlayer::Describe(Description<AdPlayer>& d) {
    d.Field("picture", &AdPlayer::picture, Mark::Required);
    d.Field("countRing", &AdPlayer::countRing, Mark::Required);
    d.Field("title", &AdPlayer::title, Mark::Required);
    d.Field("words", &AdPlayer::words, Mark::Required);
    d.Field("count", &AdPlayer::count, Mark::Required);
    d.Field("closeButton", &AdPlayer::closeButton, Mark::Required);
    d.Method("Close", &AdPlayer::Close);
}

void AdPlayer::Play(const AdSubject& subject, Length wanted, Function<void(bool)> ended) {
    length = wanted;
    onEnd = std::move(ended);
    picture->SetSprite(Assets::Load<Sprite>(subject.picture));
    title->SetText(subject.title);
    words->SetText(subject.words);
    OnFrame();
}

void AdPlayer::OnFrame() {
    // A frame that hangs, or a window that was minimised, is no time spent watching.
    constexpr float longestFrame = 0.1f;
    constexpr float closer = 0.08f;
    if (!onEnd)
        return;
    time += std::min(Time::RealDelta(), longestFrame);
    const float share = std::min(time / length.seconds, 1.0f);

    picture->Get<CoversParent>()->zoom = 1 + closer * share;

    count->SetText(std::to_string(static_cast<int>(std::ceil(length.seconds - time))));
    countRing->SetFill(1 - share);
    closeButton->SetActive(time >= length.closableAfter);
    if (time >= length.seconds)
        End(true);
}

void AdPlayer::Close() {
    End(false);
}

/// Whatever else takes the sheet away must not leave anybody waiting.
void AdPlayer::OnDestroy() {
    if (const Function<void(bool)> tell = std::exchange(onEnd, nullptr))
        tell(false);
}

void AdPlayer::End(bool isWatched) {
    const Function<void(bool)> tell = std::exchange(onEnd, nullptr);
    if (!tell)
        return;
    TopLayer::Instance()->Close();
    tell(isWatched);
}
