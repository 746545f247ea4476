/*
 * Shows a bill above everything else and hands the player's answer to one callback. Open finds the
 * sheet's component, gives it the callback and has Show fill it in; Pay, Cancel or the end of the
 * sheet then answers. The callback is taken out before it is called, so it hears one answer at
 * most.
 */
#include "services/store/PaySheet.h"

#include "backend/FindBy.h"
#include "backend/data/Shared.h"
#include "core/RichTextExtensions.h"
#include "economy/shop/ShopController.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "progression/pass/ZestPassManager.h"
#include "services/store/Purchaser.h"
#include "ui/popups/TopLayer.h"

namespace {

/// Of coins or gems; what a bundle holds is told by its card.
std::string AmountIn(const std::string& productId) {
    const auto* item = FindBy(Shared::sharedData().PurchasableItems, &SharedPurchasableItem::Name, productId);
    // Goes by the first reward alone. If that is a currency with a minimum of 500, the title ends
    // in × and the text for 500; otherwise nothing is added.
    const bool isMoney = item && !item->rewards.empty() && item->rewards[0].type == "CURRENCY";
    return isMoney ? " ×" + RichTextExtensions::GetCurrencyString(item->rewards[0].min) : "";
}

/// The season pass is the one thing that has no tile of its own among the game data.
std::string PassTitleOf(const std::string& productId) {
    return productId.starts_with(Purchaser::ZestPass10ProductId) ? "PASS_BUY_10" : "ZEST_PASS_TITLE";
}

Ref<Sprite> PassPicture() {
    const ZestPassManager& passes = *ZestPassManager::Instance();
    // Without a running pass there is no picture to ask for.
    return passes.CurrentZestPass() ? passes.GetCurrentPromoSprite() : nullptr;
}

} // namespace

void PaySheet::Describe(Description<PaySheet>& d) {
    d.Field("title", &PaySheet::title, Mark::Required);
    d.Field("picture", &PaySheet::picture, Mark::Required);
    d.Field("price", &PaySheet::price, Mark::Required);
    d.Field("purse", &PaySheet::purse, Mark::Required);
    d.Field("problem", &PaySheet::problem, Mark::Required);
    d.Field("payButton", &PaySheet::payButton, Mark::Required);
    d.Field("closeLabel", &PaySheet::closeLabel, Mark::Required);
    d.Method("Pay", &PaySheet::Pay);
    d.Method("Cancel", &PaySheet::Cancel);
}

bool PaySheet::Open(const Bill& bill, Function<void(bool)> onAnswer) {
    const Ref<SceneObject> sheet = TopLayer::IsOpen() ? nullptr : TopLayer::Instance()->Open("PaySheet");
    if (!sheet)
        return false;
    PaySheet& self = *sheet->Get<PaySheet>();
    self.onAnswer = std::move(onAnswer);
    self.Show(bill);
    return true;
}

void PaySheet::Show(const Bill& bill) {
    // A product without a shop item is taken for the season pass, in its title and in its picture.
    const SharedShopItem* look = FindBy(Shared::sharedData().ShopItems, &SharedShopItem::ItemID, bill.productId);
    title->SetText(Texts::Of(look ? look->Header : PassTitleOf(bill.productId)) + AmountIn(bill.productId));
    picture->SetSprite(look ? ShopController::GetRewardSprite(look->Sprite) : PassPicture());
    price->SetText(bill.price);
    purse->SetText(bill.purse);
    problem->SetText(bill.problem);
    // A bill with a problem can only be closed: the text appears, the pay button goes, and the
    // other button says OK.
    problem->object->SetActive(!bill.problem.empty());
    payButton->SetActive(bill.problem.empty());
    closeLabel->SetText(Texts::Of(bill.problem.empty() ? "BUTTON_CANCEL" : "BUTTON_OK"));
}

/// Whatever else takes the sheet away must not leave anybody waiting.
void PaySheet::OnDestroy() {
    // Empty if Answer has been here first, so a yes isn't followed by a no.
    if (const Function<void(bool)> tell = std::exchange(onAnswer, nullptr))
        tell(false);
}

void PaySheet::Answer(bool pays) {
    // Taken out before Close, or OnDestroy would answer no in its place. From then on the local
    // copy is used, as the sheet may be gone. The sheet is closed before the callback runs because
    // that may open the next one, as LocalStore::Pay does.
    const Function<void(bool)> tell = std::exchange(onAnswer, nullptr);
    TopLayer::Instance()->Close();
    if (tell)
        tell(pays);
}
