#include "progression/pass/TokenAnimationTarget.h"

#include "backend/data/Currency.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "progression/pass/ZestPassManager.h"

void TokenAnimationTarget::Describe(Description<TokenAnimationTarget>& d) {
    d.Field("fillImage", &TokenAnimationTarget::fillImage, Mark::Required);
    d.Field("tokenAmountText", &TokenAnimationTarget::tokenAmountText, Mark::Required);
    d.Field("tierText", &TokenAnimationTarget::tierText);
}

void TokenAnimationTarget::OnEnable() {
    if (ZestPassManager::Instance()->ZestPassEnabled())
        UpdateTokens(ZestPassManager::Instance()->GetTokenAmount());
}

void TokenAnimationTarget::UpdateTokens(int tokens) {
    const ZestPassManager::Stretch stretch = ZestPassManager::Instance()->GetStretch(tokens);
    fillImage->SetFill(stretch.ShareOf(tokens));
    tokenAmountText->SetText(stretch.TextOf(tokens));
    if (tierText)
        tierText->SetText(std::to_string(stretch.nextNumber));
}

void FreeTokenCounter::Describe(Description<FreeTokenCounter>& d) {
    d.Field("textField", &FreeTokenCounter::textField, Mark::Required);
    d.Field("root", &FreeTokenCounter::root, Mark::Required);
}

void FreeTokenCounter::OnEnable() {
    UpdateTokens(User::Me()->GetBalance(Currency::passAllowance));
}

void FreeTokenCounter::UpdateTokens(int tokens) {
    root->SetActive(!ZestPassManager::IsZestPassActive());
    textField->SetText(std::to_string(tokens));
}
