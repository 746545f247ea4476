#include "ui/marks/NewItemNotificationController.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/TopBarController.h"

#include <algorithm>
#include <fmt/format.h>
#include <ranges>

namespace {

/// The first of a kart's list is the paint that it comes in.
enum class FirstPaint { Include, Skip };

OwnedItems::Ids PaintJobsOf(const User& player, FirstPaint first = FirstPaint::Include) {
    OwnedItems::Ids ids;
    for (const BackendCar& car : player.Cars)
        if (car.IsUnlocked)
            std::ranges::copy(car.Skins | std::views::drop(first == FirstPaint::Skip ? 1 : 0), std::back_inserter(ids));
    return ids;
}

OwnedItems::Ids PartsOf(const User& player) {
    OwnedItems::Ids names;
    std::ranges::transform(player.GetAllParts(), std::back_inserter(names), &BackendPart::Name);
    return names;
}

bool IsAlwaysUnlocked(const std::string& paintJob) {
    return std::ranges::any_of(Shared::GetAllSharedCarSkins(),
                               [&](const SharedCarSkin& skin) { return skin.AlwaysUnlocked && skin.Name == paintJob; });
}

void ReportLoss(std::string_view what, std::size_t before, std::size_t now) {
    if (now < before)
        Log::Error(
            fmt::format("User has less {} than before. Previous count: {}. Current count: {}", what, before, now));
}

} // namespace

NewItemNotificationController::Counts NewItemNotificationController::Counts::OfPlayer() {
    const std::shared_ptr<User> me = User::Me();
    return {me->CharacterPieces.size(), me->GetCars().size(), PaintJobsOf(*me).size(), me->GetAllParts().size()};
}

void NewItemNotificationController::OnAwake() {
    LoadOwnedItems();
    Backend::OnBackendUpdate.Add(this, &NewItemNotificationController::OnBackendUpdate);
    Backend::OnAccountSwitched.Add(this, &NewItemNotificationController::LoadOwnedItems);
    TopBarController::OnMarkSeenPressed.Add(this, &NewItemNotificationController::ClearIndicators);
}

void NewItemNotificationController::LoadOwnedItems() {
    const std::shared_ptr<User> me = User::Me();
    ownerId = me->Id;
    previous = Counts::OfPlayer();
    OwnedCustomizationItems.Load(me->CharacterPieces);
    OwnedKarts.Load(me->GetCars());
    OwnedPaintJobs.Load(PaintJobsOf(*me));
    OwnedKartParts.Load(PartsOf(*me));
    OnMarksChanged.Raise();
}

void NewItemNotificationController::OnBackendUpdate() {
    if (User::Me()->Id != ownerId)
        return LoadOwnedItems();
    const Counts counts = Counts::OfPlayer();
    if (counts == previous)
        return;
    ReportLoss("customization items", previous.items, counts.items);
    ReportLoss("paintjobs", previous.paintJobs, counts.paintJobs);
    UpdateOwnedItems(counts);
    // Forgets what was taken away.
    LoadOwnedItems();
}

void NewItemNotificationController::UpdateOwnedItems(const Counts& counts) {
    const std::shared_ptr<User> me = User::Me();
    if (counts.items > previous.items)
        OwnedCustomizationItems.Add(me->CharacterPieces);
    if (counts.karts > previous.karts)
        OwnedKarts.Add(me->GetCars());
    if (counts.paintJobs > previous.paintJobs)
        OwnedPaintJobs.Add(PaintJobsOf(*me, FirstPaint::Skip));
    if (counts.parts > previous.parts)
        OwnedKartParts.Add(PartsOf(*me));
}

void NewItemNotificationController::Seen(OwnedItems& kind, const std::string& id) {
    if (kind.MarkSeen(id))
        OnMarksChanged.Raise();
}

void NewItemNotificationController::ClearIndicators() {
    const std::string& screen = MenuStateController::Instance()->CurrentMenuState();
    if (screen == Menus::character)
        OwnedCustomizationItems.MarkAllSeen();
    else if (screen == Menus::garage)
        for (OwnedItems* kind : {&OwnedKarts, &OwnedKartParts, &OwnedPaintJobs})
            kind->MarkAllSeen();
    OnMarksChanged.Raise();
}

bool NewItemNotificationController::IsNewPaintJob(const std::string& kartID, const std::string& name) const {
    return OwnedPaintJobs.IsNew(name) && std::ranges::count(User::Me()->GetCarSkins(kartID), name) > 0 &&
           !IsAlwaysUnlocked(name);
}

bool NewItemNotificationController::AnyNewPartsForKart(const std::string& kartID) const {
    return std::ranges::any_of(User::Me()->GetParts(kartID),
                               [this](const BackendPart& part) { return OwnedKartParts.IsNew(part.Name); });
}

bool NewItemNotificationController::AnyNewPaintJobs() const {
    return std::ranges::any_of(User::Me()->GetCars(),
                               [this](const std::string& kartID) { return AnyNewPaintJobsForKart(kartID); });
}

bool NewItemNotificationController::AnyNewPaintJobsForKart(const std::string& kartID) const {
    return std::ranges::any_of(OwnedPaintJobs.NewIds(),
                               [&](const std::string& name) { return IsNewPaintJob(kartID, name); });
}

bool NewItemNotificationController::AnyNewOn(std::string_view screen) const {
    if (screen == Menus::garage)
        return AnyNewKarts() || AnyNewParts() || AnyNewPaintJobs();
    return screen == Menus::character && AnyNewItems();
}
