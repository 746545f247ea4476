#include "economy/currencies/CurrencyAnimationController.h"

#include "engine/describe/Description.h"

namespace {

int AmountFor(const CurrencyHelper& counter, const CurrencyAnimationController::Amounts& amounts) {
    for (const auto& [currencyID, amount] : amounts)
        if (currencyID == counter.currency->CurrencyID)
            return amount;
    return 0;
}

} // namespace

void CurrencyAnimationController::Describe(Description<CurrencyAnimationController>& d) {
    d.Field("currencyHelpers", &CurrencyAnimationController::currencyHelpers);
}

Ref<CurrencyHelper> CurrencyAnimationController::CounterOf(std::string_view currencyID) const {
    for (const Ref<CurrencyHelper>& counter : currencyHelpers)
        if (counter->currency->CurrencyID == currencyID)
            return counter;
    return {};
}

void CurrencyAnimationController::CacheCurrencyCount() {
    for (const Ref<CurrencyHelper>& counter : currencyHelpers)
        counter->CacheCurrencyCount(counter->Balance());
}

void CurrencyAnimationController::SetNewCurrencies(const Amounts& chestPrice, const Amounts& add) {
    for (const Ref<CurrencyHelper>& counter : currencyHelpers)
        counter->SetNewCurrencies(counter->Balance() + AmountFor(*counter, add));
    InitializeCurrencyAnimations(chestPrice);
}

void CurrencyAnimationController::InitializeCurrencyAnimations(const Amounts& offsets) {
    for (const Ref<CurrencyHelper>& counter : currencyHelpers)
        counter->InitializeAnimation(AmountFor(*counter, offsets));
}

void CurrencyAnimationController::ExecuteAnimations() {
    for (const Ref<CurrencyHelper>& counter : currencyHelpers) {
        if (counter == GemCurrencyHelper())
            counter->ExecuteAnimationDelayed();
        else
            counter->ExecuteAnimation();
    }
}
