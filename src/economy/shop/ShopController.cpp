#include "economy/shop/ShopController.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "economy/chests/ChestManager.h"
#include "economy/deals/DailyDealManager.h"
#include "economy/deals/FreeIndicator.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "economy/shop/ShopItemController.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/controls/Toggle.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "presentation/characters/CharacterBuilder.h"
#include "services/ads/AdButton.h"
#include "services/store/Purchaser.h"
#include "ui/decoration/CountdownTimer.h"
#include "ui/menu/MenuStateController.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <algorithm>

void ShopController::Section::Describe(Description<Section>& d) {
    d.Field("category", &Section::category);
    d.Field("root", &Section::root, Mark::Required);
    d.Field("tab", &Section::tab, Mark::Required);
    d.Field("upper", &Section::upper);
    d.Field("lower", &Section::lower);
}

void ShopController::Describe(Description<ShopController>& d) {
    d.Field("sections", &ShopController::sections);
    d.Field("scrollview", &ShopController::scrollview, Mark::Required);
    d.Field("dailyTimer", &ShopController::dailyTimer, Mark::Required);
    d.Field("sundaySaleText", &ShopController::sundaySaleText, Mark::Required);
    d.Field("noCommercialsAd", &ShopController::noCommercialsAd, Mark::Required);
    d.Field("resetPropsButton", &ShopController::resetPropsButton, Mark::Required);
    d.Field("resetPartsButton", &ShopController::resetPartsButton, Mark::Required);
    d.Method("SelectCategory", &ShopController::SelectCategory);
}

std::string ShopController::FormatProductBonusContent(const SharedShopItem& entry) {
    const std::string_view dash = entry.bonusContent.size() > 1 ? "- " : "";
    std::string lines;
    for (std::size_t i = 0; i < entry.bonusContent.size(); ++i) {
        if (entry.bonusContent[i].empty())
            continue;
        const std::string value = i < entry.bonusContentParam.size() ? entry.bonusContentParam[i] : "";
        lines += fmt::format("{}{}\n", dash, Texts::Format(Texts::Of(entry.bonusContent[i]), value));
    }
    return lines;
}

Ref<Sprite> ShopController::GetRewardSprite(const std::string& name) {
    if (const std::string picture = "Ui/Shop/" + name + ".png"; Content::Exists(picture))
        return Assets::Load<Sprite>(picture);
    if (Shared::GetChestDef(name))
        return ChestManager::Instance()->GetChestSprite(name);
    const std::vector<Ref<Sprite>> props = CharacterBuilder::Instance()->GetPropSprites();
    const auto prop = std::ranges::find(props, name, &Sprite::name);
    return prop == props.end() ? nullptr : *prop;
}

void ShopController::OnCreate() {
    instance = this;
    scrollview->scrolled.Add(this, &ShopController::OnScrolled);
    resetPropsButton->SetAdWatchedAction([] { DailyDealManager::Instance()->ResetProps(); });
    resetPartsButton->SetAdWatchedAction([] { DailyDealManager::Instance()->ResetParts(); });
    for (const Section& section : sections)
        section.tab->changed.Add(this, [this, category = section.category](bool isOn) {
            if (isOn)
                SelectCategory(category);
        });
}

void ShopController::OnEnable() {
    DailyDealManager::OnDealsChanged.Add(this, &ShopController::Renew);
    Backend::OnBackendUpdate.Add(this, &ShopController::OnBackendUpdate);
    Purchaser::OnSuccessfulPurchase.Add(this, &ShopController::OnSuccessfulPurchase);
    OnPurchasedItem.Add(this, &ShopController::OnGoodsPurchased);
    CreatePurchasables();
    MenuTutorialController::Instance()->CheckMenuLockedTutorial();
    const auto wanted = std::exchange(JumpToCategory, std::nullopt);
    // Who buys one chest after another finds the page as it was left.
    if (!wanted && MenuStateController::Instance()->previousMenuState == ChestOpenMenuController::menuState)
        return;
    scrollview->SetPosition({0, 0});
    if (const auto shown = wanted ? wanted : FreeIndicator::FindFreeShopItem())
        SelectCategory(*shown);
}

void ShopController::OnDisable() {
    DailyDealManager::OnDealsChanged.Remove(this, &ShopController::Renew);
    Backend::OnBackendUpdate.Remove(this, &ShopController::OnBackendUpdate);
    Purchaser::OnSuccessfulPurchase.Remove(this, &ShopController::OnSuccessfulPurchase);
    OnPurchasedItem.Remove(this, &ShopController::OnGoodsPurchased);
}

void ShopController::CreatePurchasables() {
    const std::vector<ShopGoods> goods = ShopCatalogue::Make();
    for (Section& section : sections)
        Fill(section, goods);
    const DailyDealManager& deals = *DailyDealManager::Instance();
    dailyTimer->SetTargetTime(deals.DailyRefreshTime());
    resetPropsButton->ToggleAvailable(deals.CanResetProps());
    resetPartsButton->ToggleAvailable(deals.CanResetParts());
    sundaySaleText->SetActive(DailyDealManager::IsSundaySale());
    noCommercialsAd->SetActive(!Purchaser::IsAnyProductPurchased(false));
}

void ShopController::Renew() {
    const auto seen = std::ranges::find_if(sections, [](const Section& section) { return section.tab->IsOn(); });
    const auto place = [&] { return seen == sections.end() ? 0 : seen->root->Get<RectTransform>()->OffsetMin().x; };
    const float before = place();
    CreatePurchasables();
    Ui::LayoutNow();
    RectTransform& page = *scrollview->content;
    page.SetAnchoredPosition(page.AnchoredPosition() + Vec2{before - place(), 0});
}

void ShopController::Fill(Section& section, std::span<const ShopGoods> all) {
    std::vector<const ShopGoods*> tiles;
    for (const ShopGoods& goods : all)
        if (goods.look.category == section.category)
            tiles.push_back(&goods);
    const bool isLarge = section.category == ShopCategory::SPECIAL;
    section.upper.Clear();
    section.lower.Clear();
    for (std::size_t i = 0; i < tiles.size(); ++i) {
        const bool isBelow = tiles[i]->IsDeal() ? tiles[i]->look.subCategory == SubCategory::SMALL
                                                : !isLarge && i >= (tiles.size() + 1) / 2;
        (isBelow ? section.lower : section.upper).Add<ShopItemController>()->Set(*tiles[i]);
    }
    section.root->SetActive(!tiles.empty());
    section.tab->object->SetActive(!tiles.empty());
}

void ShopController::ForEachTile(const Function<void(ShopItemController&)>& visit) const {
    for (const Section& section : sections)
        for (const RowPool* row : {&section.upper, &section.lower})
            for (const Ref<SceneObject>& tile : row->Rows())
                visit(*tile->Get<ShopItemController>());
}

void ShopController::OnBackendUpdate() {
    ForEachTile([](const ShopItemController& tile) { tile.RefreshStatus(); });
}

void ShopController::OnSuccessfulPurchase(const StoreProduct& product) {
    Renew();
    ShowGain(product.id);
}

void ShopController::ShowGain(const std::string& itemID) const {
    ForEachTile([&](ShopItemController& tile) {
        if (tile.Visuals().itemID == itemID)
            tile.FlyIntoCounter();
    });
}

void ShopController::SelectCategory(ShopCategory category) {
    const auto wanted = std::ranges::find(sections, category, &Section::category);
    if (wanted == sections.end() || !wanted->root->ActiveSelf())
        return;
    wanted->tab->SetQuietly(true);
    scrolling.Stop();
    scrolling = Start(ScrollShop(*wanted));
}

Routine ShopController::ScrollShop(Section section) {
    // New tiles have their places only after the layout.
    co_await NextFrame();
    constexpr float secondsForAll = 0.4f;
    const float from = scrollview->Position().x;
    const float to = AlignmentOf(section);
    scrollview->StopMoving();
    for (float time = 0; time < 1;) {
        time = std::min(time + Time::RealDelta() / std::max(std::abs(to - from) * secondsForAll, 0.01f), 1.f);
        scrollview->SetQuietly({Lerp(from, to, time), 0});
        co_await NextFrame();
    }
}

float ShopController::AlignmentOf(const Section& section) const {
    const float view = scrollview->viewport->Size().x;
    const float spare = scrollview->content->Size().x - view;
    const RectTransform& area = *section.root->Get<RectTransform>();
    return spare > 0 ? Clamp01((area.OffsetMin().x + area.Size().x / 2 - view / 2) / spare) : 0;
}

void ShopController::OnScrolled(Vec2 position) {
    const Section* nearest = nullptr;
    // Several may lie at the same end, and then the one that was chosen stays so.
    const auto distance = [&](const Section& section) {
        return std::abs(AlignmentOf(section) - position.x) - (section.tab->IsOn() ? 0.001f : 0);
    };
    for (const Section& section : sections)
        if (section.root->ActiveSelf() && (!nearest || distance(section) < distance(*nearest)))
            nearest = &section;
    if (nearest)
        nearest->tab->SetQuietly(true);
}
