#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/Event.h"
#include "presentation/emotes/VanityAction.h"

#include <cstdint>
#include <map>
#include <vector>

class Message;

enum class BotEmoteEvent { HitOther, GetHitByOther, CollectPowerup, LosePosition, WinPosition, OnOtherEmote };

/// How computer drivers answer one kind of event.
struct BotEmoteReference {
    static void Describe(Description<BotEmoteReference>& d);

    ::BotEmoteEvent BotEmoteEvent = ::BotEmoteEvent::HitOther;
    std::vector<Ref<VanityAction>> VanityActions;
    float Chance = 0;
};

/// Knows all emotes and those that the player takes into races, sends the player's to the room, and tells the displays
/// when anybody shows one.
class VanityActionManager : public SingletonBehaviour<VanityActionManager> {
public:
    static void Describe(Description<VanityActionManager>& d);
    static bool CanShowEmotes();

    void OnAwake() override { LoadSelectedEmotes(); }
    void OnEnable() override;
    void OnDisable() override;

    // Empty when there is no such emote.
    Ref<VanityAction> GetEmoteDef(int index) const;
    Ref<VanityAction> GetEmoteDef(std::string_view id) const;
    /// The ids of the first four that everybody owns.
    std::vector<std::string> DefaultEmotes() const;
    /// Those, and what the player has won.
    std::vector<std::string> GetUnlockedEmotes() const;

    /// By slot; a slot may be empty.
    const std::vector<Ref<VanityAction>>& SelectedEmotes() const { return cachedEmotes; }
    /// An empty id empties the slot.
    void SetEmoteForSlot(int slot, std::string_view id);
    void LoadSelectedEmotes();
    void SaveSelectedEmotes() const;

    /// The player's own.
    void DoVanityAction(const Ref<VanityAction>& action);
    /// A computer driver may answer an event of the race, and others may join in. A `chance` of 0 or less stands for
    /// the event's own.
    void DoBotVanityAction(BotEmoteEvent event, std::uint32_t playerID, float chance = 0);
    void DoBotVanityAction(const Ref<VanityAction>& action, std::uint32_t playerID, float chance);
    void ClearBotEmoteCooldowns() { botEmoteCastTimes.clear(); }

    /// With the id of the room member. The player's own emotes are sent and then received, too.
    static inline Event<Ref<VanityAction>, std::uint32_t> OnVanityActionReceived;
    static inline Event<Ref<VanityAction>, std::uint32_t> OnVanityActionSent;

    /// An emote travels as its place in this list: add new ones at the end.
    std::vector<Ref<VanityAction>> vanityActions;
    std::vector<BotEmoteReference> botEmoteEventChanceReferences;

private:
    void OnDataReceived(const Message& message);
    bool TryBotEmote(const Ref<VanityAction>& action, std::uint32_t playerID, float chance);

    std::vector<Ref<VanityAction>> cachedEmotes;
    std::map<std::uint32_t, double> botEmoteCastTimes;
};
