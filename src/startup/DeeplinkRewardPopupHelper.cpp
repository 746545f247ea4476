/*
 * Checks whether a reward named by a link can be given, and shows it. `IsOnOffer` has to say yes
 * before `ShowDeeplinkReward` is called with the same id, since the latter uses the skin it looks
 * up without testing it. Both find the skin through `FindSkin`.
 */
#include "startup/DeeplinkRewardPopupHelper.h"

#include "backend/data/Shared.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "presentation/cosmetics/KartCustomizationDef.h"

#include <algorithm>

void DeeplinkRewardPopupHelper::Describe(Description<DeeplinkRewardPopupHelper>& d) {
    d.Field("rewardImage", &DeeplinkRewardPopupHelper::rewardImage, Mark::Required);
    d.Field("headerField", &DeeplinkRewardPopupHelper::headerField, Mark::Required);
    d.Field("itemNameHeaderField", &DeeplinkRewardPopupHelper::itemNameHeaderField, Mark::Required);
}

// The id must be in one of the chest's lists of drops and also belong to a skin that this game
// has. A chest missing from the shared data means no.
bool DeeplinkRewardPopupHelper::IsOnOffer(std::string_view rewardId) {
    const auto holdsIt = [&](const std::vector<SharedChestDrop>& drops) {
        return std::ranges::find(drops, rewardId, &SharedChestDrop::carSkinName) != drops.end();
    };
    const SharedChestType* chest = Shared::GetChestDef(chestName);
    return chest && std::ranges::any_of(chest->Drops, holdsIt) && FindSkin(rewardId);
}

void DeeplinkRewardPopupHelper::ShowDeeplinkReward(std::string_view rewardId) {
    const Ref<KartSkinDef> skin = FindSkin(rewardId);
    rewardImage->SetSprite(skin->icon);
    headerField->SetText(Texts::Of("POPUP_TITLE_STARTERBUNDLE_CLAIMED"));
    itemNameHeaderField->SetText(Texts::Of(skin->friendlyNameTranslationKey));
}

// Goes through the skins of all karts and returns the first with this id, or an empty reference.
Ref<KartSkinDef> DeeplinkRewardPopupHelper::FindSkin(std::string_view id) {
    for (const Ref<KartDef>& kart : KartManager::Instance()->karts)
        for (const Ref<KartSkinDef>& skin : kart->kartSkins)
            if (skin->skinID == id)
                return skin;
    return {};
}
