#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"
#include "presentation/emotes/VanityAction.h"

#include <cstdint>
#include <map>
#include <vector>

enum class BotEmoteEvent { HitOther, GetHitByOther, CollectPowerup, LosePosition, WinPosition, OnOtherEmote };

/// How computer drivers answer one kind of event.
struct BotEmoteReference {
    static void Describe(Description<BotEmoteReference>& d);

    ::BotEmoteEvent BotEmoteEvent = ::BotEmoteEvent::HitOther;
    std::vector<Ref<VanityAction>> VanityActions;
    float Chance = 0;
};

/// Knows all emotes, and tells the displays when the player or a computer driver shows one. Nothing is sent to other
/// devices yet.
class VanityActionManager : public SingletonBehaviour<VanityActionManager> {
public:
    static void Describe(Description<VanityActionManager>& d);
    static bool CanShowEmotes();

    /// The player's own.
    void DoVanityAction(const Ref<VanityAction>& action);
    /// A computer driver may answer an event of the race, and others may join in. A `chance` of 0 or less stands for
    /// the event's own.
    void DoBotVanityAction(BotEmoteEvent event, std::uint32_t playerID, float chance = 0);
    void DoBotVanityAction(const Ref<VanityAction>& action, std::uint32_t playerID, float chance);

    /// With the id of the room member. The player's own emotes are sent and then received, too.
    static inline Event<Ref<VanityAction>, std::uint32_t> OnVanityActionReceived;
    static inline Event<Ref<VanityAction>, std::uint32_t> OnVanityActionSent;

    std::vector<Ref<VanityAction>> vanityActions;
    std::vector<BotEmoteReference> botEmoteEventChanceReferences;

private:
    bool TryBotEmote(const Ref<VanityAction>& action, std::uint32_t playerID, float chance);

    std::map<std::uint32_t, double> botEmoteCastTimes;
};
