#pragma once

#include "core/widgets/FlyIn.h"
#include "engine/scene/Component.h"

#include <optional>

class CurrencyDef;
class Image;
class ParticleSystemUI;
class Text;

/// The counter of one currency. It shows the player's balance, but after a grant it stays at the old one until icons
/// fly into it from the reward cards, each of which brings its share.
class CurrencyHelper : public Component {
public:
    static constexpr int mostIconsPerCard = 12;

    static void Describe(Description<CurrencyHelper>& d);

    /// The player's, whatever is shown.
    int Balance() const;
    bool IsAnimating() const { return activeAnimationsCount > 0; }

    void CacheCurrencyCount(int oldBalance);
    void SetNewCurrencies(int newBalance);
    /// Stops following the balance if that has risen. A price leaves the counter of gems at once.
    void InitializeAnimation(int chestPrice = 0);
    /// The next icons fly from this card, too.
    void AddToChestItemHelperList(const Ref<Component>& card);

    /// Without `addCurrency` the icons fly, but the number stays.
    void ExecuteAnimation(bool addCurrency = true);
    void ExecuteAnimationDelayed();
    /// Counts up without icons.
    void ExecuteCounterAnimation(float seconds = 0);
    void AddCurrency(int targetBalance, int totalSpawnedCurrencies, int targetCurrencyCount);
    void ScaleIcon();

    void OnCreate() override;
    void OnEnable() override { OnFrame(); }
    void OnFrame() override;
    void OnDisable() override;

    Ref<CurrencyDef> currency;

private:
    bool IsGems() const;
    void Show(int amount);
    void NoteBalance();
    std::vector<Ref<Component>> TakeCards();
    int IconsPerCard() const;
    Function<void()> ArrivalStep(int icons, bool addCurrency);
    void EndCountUp();
    void Sparkle(std::size_t cardIndex, Vec3 position, int count);

    Ref<Text> currencyLabel;
    Ref<Image> currencyIcon;
    Ref<SceneObject> currencyGainEffectsParent, currencyEffectTemplate;
    Ref<SceneObject> particlesParent, particleTemplate;
    FlyIn::Phase explosion = FlyIn{}.burst, moveToIcon = FlyIn{}.flight;

    std::vector<Ref<ParticleSystemUI>> particles;
    std::vector<Ref<Component>> chestItemHelpers;
    int oldCurrencyBalance = 0;
    int newCurrencyBalance = 0;
    /// Count-ups that are prepared or running.
    int activeAnimationsCount = 0;
    int iconsInFlight = 0;
    /// Since the count-up was prepared. The player may spend while it runs.
    int highestBalance = 0;
    std::optional<int> shown;
};
