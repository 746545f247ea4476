#pragma once

#include "economy/claims/EconomyCall.h"
#include "engine/scene/Component.h"

#include <string>

/// The way from a press to the cards of a chest, for every feature that grants one. Only one claim runs at a time, and
/// it comes to its end whatever becomes of the screen that began it.
///
///     ChestClaim{.owner = this,
///                .chestName = name,
///                .send = [id](HttpCallback reply) { Backend::Instance()->OpenChest(id, reply); },
///                .errorKey = "ERRORPOPUP_CONTENT_CHEST_SLOTS"}
///         .Start();
struct ChestClaim {
    /// When the chest's screen opens.
    enum class Drop {
        /// The chest falls while the request is on its way. A failure leads back.
        AtOnce,
        /// With the rewards, if the player is still on the same screen.
        WithReply
    };

    /// `send` and `onEnd` are called only while it exists, so they may capture it.
    Ref<Component> owner;
    std::string chestName;
    EconomyCall::Sender send;
    /// Of the popup after a failure; none without one.
    std::string errorKey = "ERRORPOPUP_CONTENT_CHEST_ERROR";
    Drop drop = Drop::AtOnce;
    /// While the backend is out of reach it waits a second for it, and then says so instead of sending.
    bool waitsForConnection = false;
    /// What it costs, for the counter.
    int gemPrice = 0;
    /// Where a failure leads; without one, to the screen on which the claim began.
    std::string returnTo;
    /// Last of all, once for each claim that was started.
    Function<void(bool succeeded)> onEnd;

    /// False, and nothing happens, while another claim runs.
    bool Start() const;
};
