#pragma once

#include "engine/scene/Component.h"

#include <cstdint>
#include <memory>
#include <vector>

class CanvasGroup;
class Player;
class ResultItemHelper;
class ResultNameHelper;
class VanityAction;

struct BotEmoteWeight {
    static void Describe(Description<BotEmoteWeight>& d);

    Ref<::VanityAction> VanityAction;
    int Weight = 0;
};

/// The emotes that a computer driver in one place draws from. What `Weights` leave of the total stands for none.
struct BotEmoteWeightList {
    static void Describe(Description<BotEmoteWeightList>& d);

    Ref<VanityAction> Draw() const;

    std::vector<BotEmoteWeight> Weights;
    int TotalWeight = 0;
};

/// Shows the drivers' emotes on their rows and name plates, and lets computer drivers react to how they did, and to the
/// player, for a while.
class ResultsEmotes : public Component {
public:
    static void Describe(Description<ResultsEmotes>& d);

    void OnStart() override;

    /// From the winner down.
    void AddDriver(std::shared_ptr<Player> player, Ref<ResultItemHelper> row);
    /// To the driver in `place`, which counts from 0, once they stand on the podium.
    void GivePlate(std::size_t place, Ref<ResultNameHelper> plate);
    /// The standings can be seen from now on.
    void Begin();

    void PlayLocalEmote(const Ref<VanityAction>& emote);
    void PlayRemoteEmote(const Ref<VanityAction>& emote, std::uint32_t playerID);

    Ref<SceneObject> emoteRoot;
    Ref<CanvasGroup> emoteSelectorCanvasGroup;
    /// Seconds before the player may show another.
    float emoteCooldown = 12;
    /// By place.
    std::vector<BotEmoteWeightList> botEmoteWeights;
    float botEmoteChance = 0.25f;
    /// Each computer driver loses interest after a time between these.
    float botEmoteMinTimeInSeconds = 25;
    float botEmoteMaxTimeInSeconds = 60;

private:
    struct Driver {
        std::shared_ptr<Player> player;
        Ref<ResultItemHelper> row;
        Ref<ResultNameHelper> plate;
        double losesInterestAt = 0;
    };

    void DoBotEmotes();
    Routine CoolDown();

    std::vector<Driver> drivers;
    RoutineHandle cooldown;
};
