#pragma once

#include "economy/claims/EconomyCall.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

/// The way from a press to something bought: the prices are checked, a waiting popup takes the place of the open one,
/// and the outcome closes it or turns it into an error. Only one purchase runs at a time.
///
///     Purchase{.owner = this,
///              .prices = {{Currency::coins, cost}},
///              .send = [part](HttpCallback reply) { Backend::Instance()->UpgradePart(part, reply); },
///              .onEnd = [this](bool bought) { ... }}
///         .Start();
struct Purchase {
    struct Price {
        std::string currency;
        int amount = 0;
    };

    /// The callbacks are called only while it exists, so they may capture it.
    Ref<Component> owner;
    std::vector<Price> prices;
    /// The way back from the popup about missing coins or gems. It should reopen the offer, and never buy.
    Function<void(bool)> onTopUp;
    EconomyCall::Sender send;
    /// The keys of what the waiting popup says, of its title, and of the error.
    std::string waitingKey = "WAITINGPOPUP_SERVER_BUSY";
    std::string waitingTitleKey = "LOADINGSCREEN_INDICATOR_LOADING";
    std::string errorKey = "ERRORPOPUP_PURCHASE_FAILED";
    /// Last of all, once for each purchase that was started.
    Function<void(bool bought)> onEnd;

    /// False if a price can't be paid, or another purchase runs.
    bool Start() const;
};
