#pragma once

#include "engine/input/InputFeed.h"
#include "support/GameTest.h"
#include "support/ProvingGround.h"

/// Karts on a proving ground; one frame is one step.
class KartTest : public GameTest, public ProvingGround {
protected:
    static constexpr float topSpeed = 37;

    static void AddPlain(std::string_view surface = "Asphalt") { AddGround({}, {5000, 5000}, surface); }
    static void Seconds(float seconds) { Frames(RoundToInt(seconds * 50)); }

    static void Hold(Key key, float seconds) {
        Input::FeedKey(key, true);
        Seconds(seconds);
        Input::FeedKey(key, false);
    }

    /// The player's kart at full speed on a plain.
    static TestKart RacingKart() {
        AddPlain();
        const TestKart kart = AddOwnKart();
        kart.Launch(topSpeed);
        Seconds(1);
        return kart;
    }

    /// Keeps the first argument of each raising of `event`.
    template<class First, class... Rest>
    void Record(Event<First, Rest...>& event, std::vector<std::remove_cvref_t<First>>& heard) {
        event.Add(this, [&heard](First first, Rest...) { heard.push_back(first); });
    }

    template<class... Arguments>
    void Count(Event<Arguments...>& event, int& count) {
        event.Add(this, [&count](Arguments...) { ++count; });
    }
};
