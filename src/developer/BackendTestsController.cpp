/*
 * Runs test requests against the backend from a table of labelled actions and shows how they went.
 * `Press` starts an action unless a request is under way, and each request gets its callback from
 * `CreateHandler`. Making that callback sets `requesting` and `status`; the reply updates both and
 * can start a next request, so the longer actions are chains of callbacks.
 */
#include "developer/BackendTestsController.h"

#include "backend/FindBy.h"
#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/time/Time.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"

#include <algorithm>

namespace {

// Takes the first match in list order. It returns the id, not the chest, so later callbacks hold
// nothing inside the list.
template<class Value>
std::optional<int> FirstChest(Value BackendChest::* field, const Value& wanted) {
    const auto chest = std::ranges::find(User::Me()->Chests, wanted, field);
    return chest == User::Me()->Chests.end() ? std::nullopt : std::optional(chest->Id);
}

template<class Upgraded>
std::string LevelOf(const Upgraded& item) {
    return fmt::format("{} / {} ({:.2f})", item.GetCurrentLevel(), item.GetMaxLevel(), item.GetLevelScalar());
}

std::string CurrentCar() {
    return KartManager::Instance()->GetSelectedKart()->kartID;
}

} // namespace

std::span<const BackendTestsController::Action> BackendTestsController::Actions() {
    using Self = BackendTestsController;
    static constexpr Action actions[] = {
        {"Login", &Self::Login},
        {"Give test chest", &Self::GiveChest},
        {"Give testChest and open chest", &Self::GiveChestAndOpen},
        {"simulate matchmaking win", &Self::SimulateWin},
        {"simulate matchmaking win and open chest", &Self::SimulateWinAndOpenOne},
        {"simulate matchmaking win and open chest x 5", &Self::SimulateWinAndOpenFive}};
    return actions;
}

void BackendTestsController::Press(const Action& action) {
    if (!requesting)
        (this->*action.press)();
}

HttpCallback BackendTestsController::CreateHandler(Next next) {
    requesting = true;
    status = "Loading...";
    return [self = Ref(this), begin = Time::RealNow(), next](HttpRequest& reply) {
        // While a resend is pending `requesting` stays set, and the time shown at the end still
        // counts from when the handler was made.
        if (!self || reply.IsResendPending)
            return;
        // This must come before `next`, which may send another request and set it again.
        self->requesting = false;
        self->status = fmt::format("{} ({:.0f} ms)",
                                   reply.IsSuccess() ? std::string("Ok!") : fmt::format("Error: {}", reply.Response()),
                                   (Time::RealNow() - begin) * 1000);
        // An older countdown would otherwise wipe this newer status too early.
        self->clearing.Stop();
        self->clearing = self->Start(self->ClearStatusLater());
        if (next)
            next();
    };
}

Routine BackendTestsController::ClearStatusLater() {
    co_await RealSeconds(2);
    // A request that began in the meantime keeps its status.
    if (!requesting)
        status.clear();
}

// The selected kart's id is appended to `path`, which therefore has to end in a slash.
void BackendTestsController::Ask(const std::string& path, Next next) {
    Backend::Instance()->Request(path + CurrentCar(), CreateHandler(std::move(next)));
}

void BackendTestsController::Login() {
    Backend::Instance()->Login(CreateHandler());
}

void BackendTestsController::GiveChest() {
    Ask("/tests/chest/give/testChest/");
}

void BackendTestsController::GiveChestAndOpen() {
    // Each step is sent from the reply to the one before: give, start opening, open. A plain
    // `this` will do in them, as the handler returns before `next` when the controller is gone.
    Ask("/tests/chest/give/testChest/", [this] {
        const std::optional<int> chest = FirstChest(&BackendChest::State, ChestState::CLOSED);
        if (!chest)
            return;
        Backend::Instance()->StartOpenChest(
            *chest, CreateHandler([this, chest] { Backend::Instance()->OpenChest(*chest, CreateHandler()); }));
    });
}

void BackendTestsController::SimulateWin() {
    Ask("/tests/simulate/matchmaking/win/");
}

// With a `max` of 5 and a `counter` of 0 it goes five rounds, the last with `counter` 4. It ends
// sooner if no matchmaking chest is found.
void BackendTestsController::SimulateWinAndOpen(int max, int counter) {
    Ask("/tests/simulate/matchmaking/win/", [=, this] {
        const std::optional<int> chest = FirstChest(&BackendChest::Source, std::string("matchmaking"));
        if (!chest)
            return;
        Backend::Instance()->OpenChest(*chest, CreateHandler([=, this] {
            if (counter + 1 < max)
                SimulateWinAndOpen(max, counter + 1);
        }));
    });
}

// Lists the user's cars in their own order, with each part as a line such as "Name: 3 / 10
// (0.25)".
Json BackendTestsController::Economy() {
    Json karts = Json::List();
    for (const BackendCar& car : User::Me()->Cars) {
        Json parts = Json::List();
        for (const BackendPart& part : car.Parts)
            parts.Append(part.Name + ": " + LevelOf(part));
        karts.Append(Json::Object({{"Name", car.Name}, {"Parts", parts}, {"XP", car.XP}, {"Level", LevelOf(car)}}));
    }
    return karts;
}
