/*
 * Fills a reward card from its look and runs its turning and its progress bar. SetContent resets
 * the card to a plain face, then one branch, chosen by the item's id and definitions, adds rarity,
 * amount, kart or progress. The optionals rarity and progress are set only in those branches and
 * decide afterwards what is visible, what sounds and whether a bar moves. Reveal puts the bar back
 * to its old level, OnTurned starts the routine that fills it, and InitBar stops that routine and
 * jumps to the end. SetContent has to come before any of these.
 */
#include "economy/opening/ChestItemHelper.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/RichTextExtensions.h"
#include "economy/chests/ChestVisualDef.h"
#include "economy/currencies/CurrencyManager.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Ease.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"
#include "presentation/characters/CharacterCustomizationDef.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "presentation/sound/SoundManager.h"
#include "startup/assets/CommonAssetManager.h"

namespace {

/// An empty text takes no room.
void ShowLine(Text& label, const std::string& text) {
    label.SetText(text);
    label.object->SetActive(!text.empty());
}

std::string KartNameOf(const std::string& kartID) {
    return KartManager::Instance()->GetKartDef(kartID)->GetLocalizedName();
}

int AmountOn(const ChestItemVisualDef& look) {
    // Looks carry their amount as text. One that can't be read counts as 0, so the bar shows no
    // gain.
    return ParseNumber<int>(look.amount).value_or(0);
}

} // namespace

void ChestItemHelper::Describe(Description<ChestItemHelper>& d) {
    using Self = ChestItemHelper;
    d.Field("cardRoot", &Self::cardRoot, Mark::Required);
    d.Field("detailRoot", &Self::detailRoot, Mark::Required);
    d.Field("rarityBackground", &Self::rarityBackground, Mark::Required);
    d.Field("icon", &Self::icon, Mark::Required);
    d.Field("kartIcon", &Self::kartIcon, Mark::Required);
    d.Field("kartIconBlueprint", &Self::kartIconBlueprint, Mark::Required);
    d.Field("progressBar", &Self::progressBar, Mark::Required);
    d.Field("rarityName", &Self::rarityName, Mark::Required);
    d.Field("nameText", &Self::nameText, Mark::Required);
    d.Field("amountText", &Self::amountText, Mark::Required);
    d.Field("progressText", &Self::progressText, Mark::Required);
    d.Field("detailKindText", &Self::detailKindText, Mark::Required);
    d.Field("detailNameText", &Self::detailNameText, Mark::Required);
    d.Field("detailWordsText", &Self::detailWordsText, Mark::Required);
    d.Field("kartNameText", &Self::kartNameText, Mark::Required);
    d.Field("newMark", &Self::newMark, Mark::Required);
    d.Field("progressRoot", &Self::progressRoot, Mark::Required);
    d.Field("kartRoot", &Self::kartRoot, Mark::Required);
    d.Field("cardUpgradeAvailableIndicator", &Self::cardUpgradeAvailableIndicator, Mark::Required);
    d.Field("detailUpgradeAvailableIndicator", &Self::detailUpgradeAvailableIndicator, Mark::Required);
    d.Field("glows", &Self::glows);
    d.Field("sparks", &Self::sparks, Mark::Required);
    d.Field("turnBurst", &Self::turnBurst, Mark::Required);
    d.Field("plainBackground", &Self::plainBackground, Mark::Required);
    d.Field("normalBarColor", &Self::normalBarColor);
    d.Field("upgradeBarColor", &Self::upgradeBarColor);
    // Nothing in this class calls OnTurned; it is reached by this name, which must match the one
    // its caller uses.
    d.Method("OnTurned", &Self::OnTurned);
}

void ChestItemHelper::SetContent(const Ref<ChestItemVisualDef>& look, bool showDetail) {
    chestItemVisualDef = look;
    // Must come before the branches: it empties rarity and progress and hides what an earlier
    // content left switched on.
    ShowPlainCard();
    // The first match wins, and a look that matches nothing keeps its plain face.
    if (look->itemID == "PART")
        ShowPart();
    else if (look->itemID == "BLUEPRINT")
        ShowBlueprint();
    else if (look->customizationDef)
        ShowCosmetic(look->customizationDef->rarity);
    else if (look->kartCustomizationDef)
        ShowCosmetic(look->kartCustomizationDef->Rarity());
    else if (const auto currency = CurrencyManager::Instance()->GetCurrencyDef(Texts::Lower(look->itemID)))
        ShowCurrency(*currency);

    detailRoot->SetActive(showDetail);
    nameText->object->SetActive(!showDetail);
    // The name and rarity stand on the face only when the details, which carry both, are hidden.
    rarityName->object->Parent()->SetActive(rarity && !showDetail);
    for (const Ref<Graphic>& glow : glows)
        glow->object->SetActive(showDetail);
    progressRoot->SetActive(progress.has_value());
    // This also stops a filling left from the former content, which would otherwise go on reading
    // progress that may now be empty.
    InitBar();
}

void ChestItemHelper::ShowPlainCard() {
    const ChestItemVisualDef& look = *chestItemVisualDef;
    rarity.reset();
    progress.reset();
    rarityBackground->SetSprite(plainBackground);
    rarityBackground->SetColor(look.bgColor);
    icon->SetSprite(look.icon);
    icon->SetColor(look.isColored ? look.color : Color::white);
    ShowName(look.description);
    ShowLine(*amountText, {});
    const std::string kind = Texts::Of(look.localization);
    // A kind that reads the same as the name would only repeat it.
    ShowLine(*detailKindText, kind == look.description ? "" : kind);
    ShowLine(*detailWordsText, {});
    kartIconBlueprint->object->SetActive(false);
    for (const auto& hidden : {newMark, kartRoot, cardUpgradeAvailableIndicator, detailUpgradeAvailableIndicator})
        hidden->SetActive(false);
}

void ChestItemHelper::ShowPart() {
    const ChestItemVisualDef& look = *chestItemVisualDef;
    const BackendPart* part = User::Me()->GetPart(look.partID);
    // The player's data has no such part, so neither rarity nor progress is set and the card stays
    // plain.
    if (!part) {
        const std::string unknown = "???";
        ShowLine(*amountText, unknown);
        ShowName(unknown);
        return;
    }
    ShowLine(*amountText, "x" + look.amount);
    ShowRarity(part->partDef()->Rarity);
    ShowLine(*detailWordsText, Texts::Of(part->partDef()->PartDescription));
    // New means that all copies ever owned, spent ones included, came with this reward. With 5
    // gained, a count of 5 and none used is new, and so is 2 left with 3 used; a count of 8 is
    // not.
    newMark->SetActive(AmountOn(look) == part->Count + part->UsedCount);
    const PartUpgradePrice* price = part->NextUpgradePrice();
    // The counts already include this reward. Without a next upgrade needed is 0, which UpdateBar
    // shows as a full bar.
    progress = {.gained = AmountOn(look),
                .owned = part->Count,
                .needed = price ? price->parts : 0,
                .canUpgrade = User::Me()->CanUpgrade(part->Name, true)};
}

void ChestItemHelper::ShowCosmetic(Rarity shown) {
    const ChestItemVisualDef& look = *chestItemVisualDef;
    // This replaces the kind, set by ShowPlainCard, with the name of the rarity.
    ShowRarity(shown);
    ShowLine(*detailWordsText, Texts::Of(look.localization));
    if (look.kartIcon)
        ShowKart(KartNameOf(look.kartID));
}

void ChestItemHelper::ShowBlueprint() {
    const ChestItemVisualDef& look = *chestItemVisualDef;
    ShowLine(*amountText, "x" + look.amount);
    ShowKart(look.description);
    kartIconBlueprint->SetSprite(look.kartIcon);
    kartIconBlueprint->object->SetActive(true);
    // canUpgrade stays false, so a full set of blueprints never lights the upgrade marks.
    progress = {.gained = AmountOn(look),
                .owned = User::Me()->GetBlueprintCount(look.kartID),
                .needed = Shared::GetBlueprintCount(look.kartID)};
}

void ChestItemHelper::ShowCurrency(const CurrencyDef& currency) {
    // For a currency the description holds the amount. ShowPlainCard has already shown it as the
    // name, so both name labels are overwritten below.
    const int amount = ParseNumber<int>(chestItemVisualDef->description).value_or(0);
    icon->SetSprite(currency.CurrencyIconLarge);
    ShowLine(*amountText, RichTextExtensions::GetCurrencyString(amount));
    nameText->SetText(currency.LocalizedName());
    detailNameText->SetText("+" + RichTextExtensions::GetCurrencyString(amount));
}

void ChestItemHelper::ShowRarity(Rarity shown) {
    const RarityData& data = CommonAssetManager::Instance()->LookOf(shown);
    // SetContent reads this to show the rarity's name, and OnTurned to choose the sound.
    rarity = shown;
    rarityBackground->SetSprite(data.BackgroundSprite);
    // Takes off the tint that ShowPlainCard gave for the plain background.
    rarityBackground->SetColor(Color::white);
    for (const Ref<Text>& label : {rarityName, detailKindText}) {
        label->SetText(data.RarityText());
        label->SetColor(data.Color);
    }
    // Each glow keeps its own opacity and changes only its hue.
    for (const Ref<Graphic>& glow : glows)
        glow->SetColor(data.Color.WithAlpha(glow->GetColor().a));
    turnBurst->startColor = data.Color;
}

void ChestItemHelper::ShowName(const std::string& name) {
    nameText->SetText(name);
    detailNameText->SetText(name);
}

void ChestItemHelper::ShowKart(const std::string& name) {
    kartRoot->SetActive(true);
    kartIcon->SetSprite(chestItemVisualDef->kartIcon);
    kartNameText->SetText(name);
}

void ChestItemHelper::Reveal() {
    Get<Animator>()->Play("reveal", 0, 0);
    // Applies the first pose now, so that the card isn't seen in its former one.
    Get<Animator>()->Update(0);
    // SetContent left the bar at its final level. With 5 gained and 8 owned it goes back to 3.
    if (progress)
        UpdateBar(progress->Before());
}

void ChestItemHelper::SkipReveal() {
    Get<Animator>()->Play("shown");
    Get<Animator>()->Update(0);
    // Stops a filling that OnTurned may have begun and shows its result.
    InitBar();
}

void ChestItemHelper::OnTurned() {
    turnBurst->Play();
    // An empty optional compares less than any value, so a card without a rarity stays silent.
    if (rarity >= Rarity::EPIC)
        SoundManager::PlaySound2D("CHEST_RARE_ITEM");
    // The handle is kept so that InitBar can stop the routine.
    if (progress)
        filling = Start(FillBar());
}

Routine ChestItemHelper::FillBar() {
    constexpr float delay = 0.2f, seconds = 0.6f;
    const float before = progress->Before();
    co_await Seconds(delay);
    for (float passed = 0; passed < seconds; passed += Time::Delta()) {
        // From 3 to 8 copies, halfway through the time the eased share is 0.75, so the bar stands
        // at 6.75 and the text counts 6.
        UpdateBar(Lerp(before, float(progress->owned), Eased(Ease::OutQuad, passed / seconds)));
        co_await NextFrame();
    }
    // The loop ends without having drawn a share of exactly 1, so the last level is set here.
    UpdateBar(float(progress->owned));
}

void ChestItemHelper::InitBar() {
    // Otherwise a running routine would overwrite the final level on its next frame.
    filling.Stop();
    if (progress)
        UpdateBar(float(progress->owned));
}

void ChestItemHelper::UpdateBar(float copies) {
    // Callers must have checked that progress is set.
    const int needed = progress->needed;
    // Judged by the copies shown, not those owned, so the marks light up while the bar fills, at
    // the moment it reaches the goal.
    const bool isReady = progress->canUpgrade && copies >= float(needed);
    // A need of 0 means that nothing is left to reach: the bar is full, the text says so, and
    // nothing is divided by 0.
    progressBar->SetFill(needed > 0 ? copies / float(needed) : 1);
    progressBar->SetColor(isReady ? upgradeBarColor : normalBarColor);
    progressText->SetText(needed > 0 ? fmt::format("{}/{}", int(copies), needed) : Texts::Of("UI_MAXIMUM"));
    cardUpgradeAvailableIndicator->SetActive(isReady);
    detailUpgradeAvailableIndicator->SetActive(isReady);
}

void ChestItemHelper::ShowAnimation() {
    constexpr int sparkCount = 10;
    sparks->Emit(sparkCount);
}
