/*
 * Lets the player pick a kart and then one of its parts to ask the clan for. OnEnable builds the
 * kart tiles and opens the parts of the kart in use; a tap on another unlocked kart goes through
 * SetPartContent, which builds the part tiles anew. Each part tile decides once, when it is
 * initialized, whether a tap sends the request or explains why it can't. A request that the server
 * has accepted starts the cooldown and is announced through OnPartRequested.
 */
#include "social/parts/PartRequestPopup.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "core/widgets/AnimatedButton.h"
#include "engine/assets/Theme.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "garage/parts/UpgradeButtonController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"
#include "kart/physics/PartHelper.h"
#include "progression/leagues/LeagueManager.h"
#include "social/parts/RequestCooldown.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

/// Those that can be asked for: what the player has comes first, and common before rare.
std::vector<Ref<PartDef>> RequestableParts() {
    std::vector<Ref<PartDef>> parts;
    // Names for which PartHelper has no part are skipped, and so is whatever is rarer than RARE.
    for (const std::string& name : Shared::GetPartList())
        if (const Ref<PartDef> part = PartHelper::Instance()->GetPart(name); part && part->Rarity <= Rarity::RARE)
            parts.push_back(part);
    std::ranges::stable_sort(parts, {}, [me = User::Me()](const Ref<PartDef>& part) {
        // False sorts before true, so a rare part the player has comes before a common one that is
        // missing. Among equals the stable sort keeps the order of the shared list.
        return std::pair(me->GetPart(part->Name()) == nullptr, part->Rarity);
    });
    return parts;
}

} // namespace

void PartRequestPopupKartItem::Describe(Description<PartRequestPopupKartItem>& d) {
    using Self = PartRequestPopupKartItem;
    d.Field("nameText", &Self::nameText, Mark::Required);
    d.Field("image", &Self::image, Mark::Required);
    d.Field("lockObject", &Self::lockObject, Mark::Required);
    d.Field("selectedKartBackground", &Self::selectedKartBackground, Mark::Required);
    d.Field("button", &Self::button, Mark::Required);
    d.Field("lockMaterial", &Self::lockMaterial);
    d.Method("OnPress", &Self::OnPress);
}

void PartRequestPopupKartItem::Initialize(const Ref<KartDef>& shown, Function<void()> selectionCallback) {
    constexpr float lockedAlpha = 0.5f;
    kart = shown;
    onSelect = std::move(selectionCallback);
    const bool isUnlocked = User::Me()->IsUnlocked(kart->kartID);
    // Each tile starts unselected; the popup selects one afterwards through SetPartContent.
    SetSelection(false);
    nameText->SetText(kart->GetLocalizedName());
    image->SetSprite(kart->kartIcon);
    image->SetAlpha(isUnlocked ? 1 : lockedAlpha);
    image->SetMaterial(isUnlocked ? nullptr : lockMaterial);
    lockObject->SetActive(!isUnlocked);
    button->LoadColorStates();
}

void PartRequestPopupKartItem::SetSelection(bool selection) {
    selectedKartBackground->SetActive(selection);
}

void PartRequestPopupKartItem::OnPress() {
    // A locked kart stays visible but can't be chosen by a tap.
    if (kart && User::Me()->IsUnlocked(kart->kartID))
        onSelect();
}

void PartRequestPopupPartItem::Describe(Description<PartRequestPopupPartItem>& d) {
    d.Field("look", &PartRequestPopupPartItem::look, Mark::Required);
}

void PartRequestPopupPartItem::Initialize(const Ref<PartDef>& shown, int fullCount,
                                          Function<void()> selectionCallback) {
    const BackendPart* owned = User::Me()->GetPart(shown->Name());
    // The order matters: the later tests read owned, which is null for a part the player doesn't
    // have. Copies already used count too, so 30 in stock and 20 used meet a fullCount of 50.
    const char* refusal = !owned                                             ? "UI_NOT_OWNED"
                          : owned->GetCurrentLevel() == owned->GetMaxLevel() ? "TOOLTIP_PART_MAX_LEVEL"
                          : owned->Count + owned->UsedCount >= fullCount     ? "TOOLTIP_ALL_PARTS_ALREADY_OWNED"
                                                                             : nullptr;
    const auto explain = [refusal] { ToolTipManager::Instance()->OpenToolTip(Texts::Of(refusal)); };
    // A refused part still takes taps, but they open the tooltip and the selection callback is
    // dropped. The refusal is a literal, so the lambda can hold the bare pointer for as long as
    // the tile lives.
    look->Init(shown->Name(), refusal ? Function<void()>(explain) : std::move(selectionCallback), {});
}

void PartRequestPopup::Describe(Description<PartRequestPopup>& d) {
    d.Field("karts", &PartRequestPopup::karts);
    d.Field("parts", &PartRequestPopup::parts);
    d.Field("partScroll", &PartRequestPopup::partScroll, Mark::Required);
    d.Field("descriptionText", &PartRequestPopup::descriptionText, Mark::Required);
}

void PartRequestPopup::OnEnable() {
    // Must be forgotten before the tiles go, or SetPartContent would try to unselect one from the
    // last opening.
    selectedKart = nullptr;
    karts.Clear();
    KartManager& manager = *KartManager::Instance();
    for (const Ref<KartDef>& kart : manager.karts) {
        const Ref<PartRequestPopupKartItem> tile = karts.Add<PartRequestPopupKartItem>();
        // Kart and tile are captured by value, so each callback keeps its own pair after the loop
        // has moved on.
        tile->Initialize(kart, [this, kart, tile] { SetPartContent(kart, tile); });
        if (kart == manager.GetSelectedKart())
            SetPartContent(kart, tile);
    }
    // The league's name and both limits follow from the same number of trophies, so the text fits
    // the rules that apply to this player.
    const int trophies = User::Me()->SkillRating;
    const PartRequestSettings& rules = Shared::sharedData().PartRequestSettings;
    descriptionText->SetText(
        Texts::Format(Texts::Of("TEAM_PART_REQUEST_DESC"), LeagueManager::Instance()->GetLeagueName(trophies),
                      rules.GetRequestLimit(Rarity::COMMON, trophies), rules.GetRequestLimit(Rarity::RARE, trophies)));
}

void PartRequestPopup::SetPartContent(const Ref<KartDef>& kartDef, const Ref<PartRequestPopupKartItem>& kartItem) {
    // Unselecting comes first, so that tapping the selected kart again leaves it selected.
    if (selectedKart)
        selectedKart->SetSelection(false);
    selectedKart = kartItem;
    selectedKart->SetSelection(true);
    const SharedCar* car = Shared::GetCarDef(kartDef->kartID);
    parts.Clear();
    // The full count depends on the kart as well as on the rarity, which is why the tiles are
    // rebuilt for each kart. Without shared data for the kart it is 0, and then no owned part can
    // be asked for.
    for (const Ref<PartDef>& part : RequestableParts())
        parts.Add<PartRequestPopupPartItem>()->Initialize(part, car ? car->GetFullPartCount(part->Rarity) : 0,
                                                          [this, part] { OnPartSelected(part); });
    // Each choice of a kart shows its parts from the top, including the first one made in
    // OnEnable.
    Start(ScrollToTop());
}

/// Again when the new tiles have found their places.
Routine PartRequestPopup::ScrollToTop() {
    constexpr Vec2 top{0, 1};
    co_await EndOfFrame();
    partScroll->SetPosition(top);
    co_await NextFrame();
    co_await NextFrame();
    partScroll->SetPosition(top);
}

void PartRequestPopup::OnPartSelected(const Ref<PartDef>& partDef) {
    // Captures nothing of the popup, so the answer still counts when the popup has been closed in
    // the meantime.
    const auto complete = [](const HttpRequest& reply) {
        const std::optional<PartRequest> request =
            reply.IsSuccess() ? JsonExtensions::ParseJson<PartRequest>(reply.Response()) : std::nullopt;
        // Covers a failed call and a reply that can't be parsed; neither starts the cooldown, so
        // the player isn't made to wait for nothing.
        if (!request)
            return;
        // Runs from the creation time in the reply, not from the moment the reply arrives, and
        // begins before the listeners are told.
        RequestCooldown::Begin(request->CreatedAt);
        OnPartRequested.Raise(*request);
    };
    Backend::Instance()->CreatePartRequest(partDef->Name(),
                                           Backend::WithPopup(complete, Texts::Of("POPUP_TITLE_SERVER_ERROR")));
}
