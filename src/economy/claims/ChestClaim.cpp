#include "economy/claims/ChestClaim.h"

#include "backend/client/Backend.h"
#include "backend/client/OnlineChecker.h"
#include "economy/chests/ChestManager.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "race/core/LevelManager.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/QuietMenu.h"

namespace {

/// A claim from its start to its end. It holds the flag for as long as it exists, so no way out can leave that set.
class RunningClaim {
public:
    explicit RunningClaim(ChestClaim claim) : claim(std::move(claim)) { ChestManager::SetChestClaimingStatus(true); }
    RunningClaim(const RunningClaim&) = delete;
    ~RunningClaim() { Release(); }

    static void Send(const std::shared_ptr<RunningClaim>& running) {
        if (const Ref<CurrencyAnimationController>& counters = CurrencyAnimationController::Instance())
            counters->CacheCurrencyCount();
        EconomyCall::Send(running->claim.send, [running](bool succeeded) { running->OnOutcome(succeeded); });
        // Only now, so that the chest's screen never waits for a request that wasn't sent.
        if (running->claim.drop == ChestClaim::Drop::AtOnce)
            ChestOpenMenuController::PrepareChest(running->claim.chestName);
    }

    static Routine SendWhenConnected(std::shared_ptr<RunningClaim> running) {
        constexpr int retries = 3;
        constexpr float secondsBetweenTries = 0.3f;
        if (!OnlineChecker::IsBackendConnected())
            OnlineChecker::Instance()->CheckBackendConnection();
        for (int i = 0; i < retries && !OnlineChecker::IsBackendConnected(); ++i)
            co_await Seconds(secondsBetweenTries);

        const bool isWanted = running->claim.owner && running->IsWatched();
        if (isWanted && OnlineChecker::IsBackendConnected())
            co_return Send(running);
        if (isWanted)
            EconomyCall::ShowError("ERRORPOPUP_CONTENT_ONLINE_TO_REWARD");
        running->End(false);
    }

private:
    bool IsInSameMenu() const { return menu && !LevelManager::Instance()->IsLoading(); }
    bool IsWatched() const { return IsInSameMenu() && menu->CurrentMenuState() == screen; }

    /// The chest's screen shows, or may be waiting for a change of the menu to end.
    bool IsChestWaiting() const {
        return claim.drop == ChestClaim::Drop::AtOnce && IsInSameMenu() &&
               (menu->CurrentMenuState() == ChestOpenMenuController::menuState || menu->IsChanging());
    }

    void OnOutcome(bool succeeded) {
        if (succeeded)
            ShowRewards();
        else if (IsInSameMenu())
            ShowFailure();
        End(succeeded);
    }

    // A player who has gone elsewhere is not fetched back: the rewards are in the record all the same.
    void ShowRewards() const {
        if (!IsChestWaiting()) {
            const bool hasLeft = claim.drop == ChestClaim::Drop::AtOnce;
            if (!IsWatched() || (hasLeft && !IsMenuQuiet()))
                return;
            ChestOpenMenuController::PrepareChest(claim.chestName);
        }
        ChestOpenMenuController::OnOpenChest(claim.gemPrice);
    }

    void ShowFailure() const {
        if (!claim.errorKey.empty())
            EconomyCall::ShowError(claim.errorKey);
        if (IsChestWaiting())
            MenuStateController::OpenMenu(claim.returnTo.empty() ? screen : claim.returnTo);
    }

    void End(bool succeeded) {
        Release();
        if (claim.owner && claim.onEnd)
            claim.onEnd(succeeded);
    }

    void Release() {
        if (std::exchange(holdsFlag, false))
            ChestManager::SetChestClaimingStatus(false);
    }

    ChestClaim claim;
    Ref<MenuStateController> menu = MenuStateController::Instance();
    std::string screen = menu ? menu->CurrentMenuState() : "";
    bool holdsFlag = true;
};

} // namespace

bool ChestClaim::Start() const {
    if (ChestManager::GetChestClaimingStatus()) {
        EconomyCall::AskToWait();
        return false;
    }
    const auto running = std::make_shared<RunningClaim>(*this);
    if (waitsForConnection)
        Backend::Instance()->Start(RunningClaim::SendWhenConnected(running));
    else
        RunningClaim::Send(running);
    return true;
}
