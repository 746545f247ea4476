#include "economy/currencies/CurrencyHelper.h"

#include "backend/player/User.h"
#include "core/RichTextExtensions.h"
#include "economy/currencies/CurrencyManager.h"
#include "engine/animation/Tween.h"
#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "presentation/effects/ParticleSystemUI.h"

namespace {

/// A card may still be on its way in, or be scrolled away, but its icons must be seen to burst.
Vec3 WellOnScreen(Vec3 position, const RectTransform& counter) {
    constexpr float margin = 0.15f;
    const std::array<Vec3, 4> corners = Canvas::RootOf(counter)->GetRect().WorldCorners();
    return Max(Lerp(corners[0], corners[2], margin), Min(position, Lerp(corners[2], corners[0], margin)));
}

} // namespace

void CurrencyHelper::Describe(Description<CurrencyHelper>& d) {
    d.Field("currency", &CurrencyHelper::currency, Mark::Required);
    d.Field("currencyLabel", &CurrencyHelper::currencyLabel, Mark::Required);
    d.Field("currencyIcon", &CurrencyHelper::currencyIcon, Mark::Required);
    d.Field("currencyGainEffectsParent", &CurrencyHelper::currencyGainEffectsParent, Mark::Required);
    d.Field("currencyEffectTemplate", &CurrencyHelper::currencyEffectTemplate, Mark::Required);
    d.Field("particlesParent", &CurrencyHelper::particlesParent, Mark::Required);
    d.Field("particleTemplate", &CurrencyHelper::particleTemplate, Mark::Required);
    d.Field("explosion", &CurrencyHelper::explosion);
    d.Field("moveToIcon", &CurrencyHelper::moveToIcon);
}

void CurrencyHelper::OnCreate() {
    currencyIcon->SetSprite(currency->CurrencyIcon);
}

void CurrencyHelper::OnFrame() {
    if (!IsAnimating())
        Show(Balance());
}

void CurrencyHelper::OnDisable() {
    if (iconsInFlight > 0)
        Tween::CompleteAll();
    // Also those that were only prepared: they would hold the counter for good after the next one.
    activeAnimationsCount = 0;
}

int CurrencyHelper::Balance() const {
    return User::Me()->GetBalance(currency->CurrencyID);
}

bool CurrencyHelper::IsGems() const {
    return currency->CurrencyID == Currency::gems;
}

void CurrencyHelper::Show(int amount) {
    if (std::exchange(shown, amount) != amount)
        RichTextExtensions::SetCurrencyText(*currencyLabel, amount);
}

void CurrencyHelper::CacheCurrencyCount(int oldBalance) {
    oldCurrencyBalance = oldBalance;
    NoteBalance();
}

void CurrencyHelper::SetNewCurrencies(int newBalance) {
    newCurrencyBalance = newBalance;
    NoteBalance();
}

void CurrencyHelper::NoteBalance() {
    highestBalance = IsAnimating() ? std::max(highestBalance, Balance()) : Balance();
}

void CurrencyHelper::InitializeAnimation(int chestPrice) {
    if (IsGems()) {
        oldCurrencyBalance -= chestPrice;
        Show(oldCurrencyBalance);
    }
    if (oldCurrencyBalance >= newCurrencyBalance || !IsActiveAndEnabled())
        return;
    // Only those in flight will still end: one that was prepared and never run gives way to this one.
    activeAnimationsCount = iconsInFlight > 0 ? activeAnimationsCount + 1 : 1;
    Show(oldCurrencyBalance);
    Log::Info("Started Currency animation. Currency update disabled!");
}

void CurrencyHelper::AddToChestItemHelperList(const Ref<Component>& card) {
    chestItemHelpers.push_back(card);
}

std::vector<Ref<Component>> CurrencyHelper::TakeCards() {
    std::erase(chestItemHelpers, nullptr);
    return std::exchange(chestItemHelpers, {});
}

int CurrencyHelper::IconsPerCard() const {
    return std::clamp(newCurrencyBalance - oldCurrencyBalance, 0, mostIconsPerCard);
}

void CurrencyHelper::ExecuteAnimation(bool addCurrency) {
    constexpr int sparksPerIcon = 2;
    constexpr int fewGems = 6;
    const std::vector<Ref<Component>> cards = TakeCards();
    const int count = IconsPerCard();
    if (cards.empty() || count == 0 || !IsActiveAndEnabled()) {
        if (addCurrency && iconsInFlight == 0)
            EndCountUp();
        return;
    }

    FlyIn flyIn{.icon = currencyEffectTemplate,
                .parent = currencyGainEffectsParent,
                .target = currencyIcon->transform,
                .count = count,
                .burst = explosion,
                .flight = moveToIcon,
                .onMade = [&](SceneObject& icon) { icon.Get<Image>()->SetSprite(currency->CurrencyIcon); },
                .onArrival = ArrivalStep(count * int(cards.size()), addCurrency && IsAnimating())};
    if (IsGems() && count <= fewGems)
        flyIn.peakScale = {2 * flyIn.peakScale.least, 2 * flyIn.peakScale.most};
    for (std::size_t i = 0; i < cards.size(); ++i) {
        flyIn.from = WellOnScreen(cards[i]->transform->Position(), currencyIcon->GetRect());
        Sparkle(i, flyIn.from, sparksPerIcon * count);
        flyIn.Play();
    }
}

void CurrencyHelper::ExecuteAnimationDelayed() {
    constexpr float delay = 0.3f;
    const auto execute = [self = Ref(this)] {
        if (self)
            self->ExecuteAnimation();
    };
    Tween::Sequence().Wait(delay).Call(execute).Run();
}

void CurrencyHelper::ExecuteCounterAnimation(float seconds) {
    chestItemHelpers.clear();
    const int steps = std::max(IconsPerCard(), 1);
    const Function<void()> step = ArrivalStep(steps, true);
    Tween::Sequence count;
    for (int i = 0; i < steps; ++i)
        count.Wait(seconds / float(steps)).Call(step);
    count.Run();
}

Function<void()> CurrencyHelper::ArrivalStep(int icons, bool addCurrency) {
    iconsInFlight += icons;
    NoteBalance();
    return [self = Ref(this), arrived = std::make_shared<int>(0), target = newCurrencyBalance, icons, addCurrency] {
        if (!self)
            return;
        --self->iconsInFlight;
        if (addCurrency)
            self->AddCurrency(target, ++*arrived, icons);
        self->ScaleIcon();
    };
}

void CurrencyHelper::AddCurrency(int targetBalance, int totalSpawnedCurrencies, int targetCurrencyCount) {
    const int real = Balance();
    const int64_t gain = targetBalance - oldCurrencyBalance;
    const int reached = oldCurrencyBalance + int(gain * totalSpawnedCurrencies / targetCurrencyCount);
    // What the player has spent while the icons fly is no mistake.
    if (reached > std::max(real, highestBalance))
        Log::Error(fmt::format("New balance was higher than actual balance in backend! NewBalance: {} RealBalance: {}",
                               reached, real));
    Show(std::max(0, std::min(reached, real)));
    if (totalSpawnedCurrencies == targetCurrencyCount)
        EndCountUp();
}

void CurrencyHelper::EndCountUp() {
    activeAnimationsCount = std::max(activeAnimationsCount - 1, 0);
}

void CurrencyHelper::ScaleIcon() {
    Pulse(currencyIcon->object);
    Pulse(currencyLabel->object);
}

void CurrencyHelper::Sparkle(std::size_t cardIndex, Vec3 position, int count) {
    if (cardIndex == particles.size())
        particles.push_back(SceneObject::Create(particleTemplate, particlesParent)->Get<ParticleSystemUI>());
    particles[cardIndex]->transform->SetPosition(position);
    particles[cardIndex]->Emit(count);
}
