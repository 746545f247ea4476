#include "evenings/EveningDriver.h"

#include "engine/base/Strings.h"
#include "engine/input/InputFeed.h"
#include "race/core/RaceController.h"
#include "support/BlindFire.h"
#include "support/SloppyDriver.h"
#include "support/TestRace.h"
#include "support/ThumbDriver.h"

#include <stdexcept>

namespace {

template<class Driver>
auto Person(float reactionSeconds, float secondsToFire, std::shared_ptr<Hand> hand) {
    return [=](Ref<SceneObject> kart) -> Function<void()> {
        return
            [driver = Driver(std::move(kart), reactionSeconds, hand), weapon = BlindFire(secondsToFire, hand)] mutable {
                driver.Drive();
                weapon.Drive();
            };
    };
}

bool IsAtTheWheel() {
    return RaceController::IsDriving() && TestRace::State() == RaceState::RACE && Time::scale > 0;
}

} // namespace

EveningDriver::EveningDriver(std::string_view who, std::shared_ptr<Hand> hand) {
    const std::vector<std::string_view> words = Split(who, ' ');
    const std::optional<float> reactionSeconds = ParseNumber<float>(words.back());
    if (who == "computer")
        autopilot.emplace("RivalSkills/Regular", Autopilot::Upgrades::OfPlayer);
    else if (words.front() == "thumb" && reactionSeconds)
        takeWheel = Person<ThumbDriver>(*reactionSeconds, 1.1f, hand);
    else if (words.front() == "sloppy" && reactionSeconds)
        takeWheel = Person<SloppyDriver>(*reactionSeconds, 2.5f, hand);
    else
        throw std::invalid_argument("nobody drives like \"" + std::string(who) + '"');
}

void EveningDriver::Drive() {
    if (!takeWheel)
        return;
    if (IsAtTheWheel()) {
        if (!drive)
            drive = takeWheel(TestRace::OwnKart()->object);
        drive();
    } else if (std::exchange(drive, {})) {
        Input::ReleaseAll();
    }
}
