#pragma once

#include "engine/scene/Component.h"

#include <string>

/// What developers look into the game with, beside the other aids: it draws one of these pages at a time, and the
/// buttons that lead to them. The other components are on the same object, which exists only with --developer.
class DeveloperTools : public Component {
public:
    void OnCreate() override;
    void OnDrawDebug() override;

private:
    enum class Page { None, Stats, Console, Switches, Backend };

    void DrawStats();
    void KeepPlaceInConsole();
    void DrawConsole();
    void DrawSwitches();
    void DrawBackendTests();

    Page page = Page::None;
    /// How many lines the console shows beyond the newest.
    std::size_t scrolled = 0;
    /// How many there were when it was last told of new ones.
    std::size_t knownLines = 0;
};
