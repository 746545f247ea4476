#pragma once

#include "backend/client/HttpRequest.h"
#include "engine/scene/Component.h"

#include <span>

/// Tries calls of the backend, some of which only a server for developers has, and tells how they went.
class BackendTestsController : public Component {
public:
    struct Action {
        const char* label;
        void (BackendTestsController::*press)();
    };

    static std::span<const Action> Actions();

    /// Does nothing while a call is under way.
    void Press(const Action& action);
    const std::string& Status() const { return status; }
    bool IsRequesting() const { return requesting; }
    /// The player's karts with their parts and levels.
    static Json Economy();

private:
    using Next = Function<void()>;

    void Login();
    void GiveChest();
    void GiveChestAndOpen();
    void SimulateWin();
    void SimulateWinAndOpenOne() { SimulateWinAndOpen(1, 0); }
    void SimulateWinAndOpenFive() { SimulateWinAndOpen(5, 0); }
    void SimulateWinAndOpen(int max, int counter);

    /// `next` runs whatever the answer is.
    HttpCallback CreateHandler(Next next = {});
    void Ask(const std::string& path, Next next = {});

    Routine ClearStatusLater();

    std::string status;
    RoutineHandle clearing;
    bool requesting = false;
};
