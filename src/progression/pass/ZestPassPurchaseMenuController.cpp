#include "progression/pass/ZestPassPurchaseMenuController.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "progression/pass/ZestPassManager.h"

void ZestPassPurchaseMenuController::Describe(Description<ZestPassPurchaseMenuController>& d) {
    d.Field("nameText", &ZestPassPurchaseMenuController::nameText, Mark::Required);
    d.Field("promoImage", &ZestPassPurchaseMenuController::promoImage, Mark::Required);
}

void ZestPassPurchaseMenuController::OnEnable() {
    nameText->SetText(User::Me()->Username);
    if (ZestPassManager::Instance()->CurrentZestPass())
        promoImage->SetSprite(ZestPassManager::Instance()->GetCurrentPromoSprite());
}
