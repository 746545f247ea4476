#pragma once

#include "core/SingletonBehaviour.h"
#include "economy/currencies/CurrencyHelper.h"
#include "economy/currencies/CurrencyManager.h"

#include <algorithm>

/// Drives the menu's counters through a grant: `CacheCurrencyCount` before the request, `SetNewCurrencies` with the
/// reply, and `ExecuteAnimations` when the player takes the cards. It goes with the menu's scene.
class CurrencyAnimationController : public SingletonBehaviour<CurrencyAnimationController> {
public:
    /// By currency. The first entry counts, and none stands for 0.
    using Amounts = std::vector<std::pair<std::string, int>>;

    static void Describe(Description<CurrencyAnimationController>& d);

    bool DontDestroy() const override { return false; }

    /// Empty if the scene has no such counter.
    Ref<CurrencyHelper> CounterOf(std::string_view currencyID) const;
    Ref<CurrencyHelper> CoinCurrencyHelper() const { return CounterOf(Currency::coins); }
    Ref<CurrencyHelper> GemCurrencyHelper() const { return CounterOf(Currency::gems); }
    Ref<CurrencyHelper> PowerpointCurrencyHelper() const { return CounterOf(Currency::powerPoints); }

    void CacheCurrencyCount();
    /// Holds each counter whose balance has risen at its old number. `add` comes on top of the player's balances.
    void SetNewCurrencies(const Amounts& chestPrice = {}, const Amounts& add = {});
    void InitializeCurrencyAnimations(const Amounts& offsets);
    /// Lets all counters count up: gems a moment after the others.
    void ExecuteAnimations();
    bool IsCounting() const {
        return std::ranges::any_of(currencyHelpers, [](const auto& counter) { return counter->IsAnimating(); });
    }

private:
    std::vector<Ref<CurrencyHelper>> currencyHelpers;
};
