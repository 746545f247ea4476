/*
 * Draws the developer pages and handles their buttons in the same pass, since Debug::Button draws
 * a button and returns whether it was pressed. OnDrawDebug picks the page from the row at the
 * bottom and hands over to the Draw method that belongs to it. The pages keep little of their own:
 * they read and change the Stats, LogReceiverCore and BackendTestsController components, which Get
 * must find because the results are used unchecked. Only the console has a position to keep, which
 * new log lines and the buttons both move.
 */
#include "developer/DeveloperTools.h"

#include "backend/client/OnlineChecker.h"
#include "developer/BackendTestsController.h"
#include "developer/GamePerformanceDebug.h"
#include "developer/LogReceiverCore.h"
#include "developer/Stats.h"
#include "engine/base/Strings.h"
#include "engine/render/Debug.h"
#include "engine/scene/SceneObject.h"
#include "race/core/LevelManager.h"

#include <algorithm>

namespace {

// The four page buttons are 110 wide and start at 20, so they end at 460 and leave a gap of 20
// before secondTools at 480.
constexpr float left = 20, rowHeight = 27, buttonHeight = 30, firstRow = 50;
/// Where the buttons of an open page begin, beside those of the pages.
constexpr float secondTools = left + 460;

/// The first one is at the bottom.
bool ButtonInRow(int row, std::string_view text) {
    // Rows count upwards from firstRow: row 0 lies at 50, row 2 at 110.
    return Debug::Button({left, firstRow + static_cast<float>(row) * buttonHeight, 520, buttonHeight}, text);
}

} // namespace

void DeveloperTools::OnCreate() {
    LogReceiverCore::OnLogsReceived.Add(this, &DeveloperTools::KeepPlaceInConsole);
}

void DeveloperTools::OnDrawDebug() {
    constexpr std::pair<Page, const char*> pages[] = {
        {Page::Stats, "stats"}, {Page::Console, "log"}, {Page::Switches, "switches"}, {Page::Backend, "backend"}};
    constexpr float width = 110;
    for (float x = left; const auto& [each, name] : pages) {
        // Pressing the button of the open page closes it. The colour is chosen before the press is
        // known, so it changes with the next drawing.
        if (Debug::Button({x, 10, width, buttonHeight}, name, page == each ? Color::green : Color::white))
            page = page == each ? Page::None : each;
        x += width;
    }
    // The backend page needs the main menu or startup and a connected backend. Otherwise it stays
    // chosen but draws nothing, and it returns once both conditions hold again.
    if (page == Page::Stats)
        DrawStats();
    else if (page == Page::Console)
        DrawConsole();
    else if (page == Page::Switches)
        DrawSwitches();
    else if (page == Page::Backend && LevelManager::Instance()->IsMainMenuOrStartup() &&
             OnlineChecker::IsBackendConnected())
        DrawBackendTests();
    // Drawn whichever page is open, even none, to the right of the "clear" button, which ends at
    // 720.
    Debug::Label({secondTools + 260, 12}, Get<Stats>()->Brief());
}

void DeveloperTools::DrawStats() {
    Stats& stats = *Get<Stats>();
    // The pairs hold pointers to the flags, so a press changes the Stats component itself.
    for (float x = secondTools;
         const auto& [name, isOn] : {std::pair("fps", &stats.IsFpsActive), std::pair("ping", &stats.IsPingActive)}) {
        if (Debug::Button({x, 10, 80, buttonHeight}, name, *isOn ? Color::green : Color::white))
            *isOn = !*isOn;
        x += 80;
    }
    if (Debug::Button({secondTools + 160, 10, 80, buttonHeight}, "clear"))
        stats.Clear();
    stats.Draw();
}

/// Whoever reads older lines goes on reading them.
void DeveloperTools::KeepPlaceInConsole() {
    const std::size_t lines = Get<LogReceiverCore>()->GetLogs().size();
    // At the newest lines scrolled is 0 and stays so, which lets the view follow the log. With 12
    // lines scrolled and 3 new ones it becomes 15, and the same text stays in view.
    if (scrolled > 0)
        scrolled += lines - knownLines;
    knownLines = lines;
}

void DeveloperTools::DrawConsole() {
    constexpr std::size_t poolSize = 24;
    constexpr std::size_t longest = 160;
    const std::deque<LogEntry>& logs = Get<LogReceiverCore>()->GetLogs();
    if (Debug::Button({secondTools, 10, 80, buttonHeight}, "older"))
        scrolled += poolSize / 2;
    // The subtraction is capped because scrolled is unsigned and would wrap round below zero.
    if (Debug::Button({secondTools + 80, 10, 80, buttonHeight}, "newer"))
        scrolled -= std::min(scrolled, poolSize / 2);
    // The oldest line may go no higher than the top row: with 30 lines the limit is 6, with 24 or
    // fewer it is 0.
    scrolled = std::min(scrolled, logs.size() - std::min(logs.size(), poolSize));
    for (std::size_t row = 0; row < poolSize && row + scrolled < logs.size(); ++row) {
        // Row 0 at the bottom holds the newest line in view. With 30 lines and 6 scrolled, row 23
        // shows index 0.
        const std::size_t number = logs.size() - 1 - row - scrolled;
        const LogEntry& line = logs[number];
        // The stripes go by the index in the log, not by the row, so a line keeps its colour while
        // one scrolls.
        const Color color = line.IsError() ? Color::red : number % 2 ? Color::white : Color::yellow;
        Debug::Label({left, firstRow + static_cast<float>(row) * rowHeight}, line.message.substr(0, longest), color);
    }
}

void DeveloperTools::DrawSwitches() {
    int row = 0;
    for (const GamePerformanceDebug::Switch& each : GamePerformanceDebug::Switches())
        if (ButtonInRow(row++, each.name))
            each.press();
    // The row count runs on, so with eight switches below them these two buttons come at heights
    // 290 and 320.
    if (ButtonInRow(row++, "lose the connection"))
        Stats::DebugDisconnect();
    if (ButtonInRow(row++, "fail to connect"))
        Stats::DebugConnectionFailed();
}

void DeveloperTools::DrawBackendTests() {
    BackendTestsController& tests = *Get<BackendTestsController>();
    int row = 0;
    for (const BackendTestsController::Action& action : BackendTestsController::Actions())
        if (ButtonInRow(row++, action.label))
            tests.Press(action);
    Debug::Label({left, firstRow + static_cast<float>(row) * buttonHeight}, tests.Status());

    const std::string economy = BackendTestsController::Economy().Text(Json::Layout::Indented);
    // The lines are views into economy, which must therefore outlive them.
    const std::vector<std::string_view> lines = Split(economy, '\n');
    constexpr float columnWidth = 350, top = 680;
    for (Vec2 corner(560, top); const std::string_view line : lines) {
        Debug::Label(corner, line);
        corner.y -= rowHeight;
        // A column holds 24 lines, from 680 down to 59; the next would be at 32, below firstRow,
        // so it starts a new column 350 further right.
        if (corner.y < firstRow)
            corner = {corner.x + columnWidth, top};
    }
}
