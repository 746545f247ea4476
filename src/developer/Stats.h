#pragma once

#include "core/SingletonBehaviour.h"
#include "developer/StatCounter.h"
#include "engine/math/Color.h"

#include <deque>
#include <set>

/// Measures the frame rate and the connection to the room, and notes what happens there.
class Stats : public SingletonBehaviour<Stats> {
public:
    void OnAwake() override;
    void OnFrame() override;
    /// From the lower left corner up.
    void Draw() const;
    /// The frame rate and the ping, as far as they are wanted, for one line.
    std::string Brief();

    /// With `collapse`, a line that was there before is left out.
    void AddLine(const std::string& line, Color color = Color::white, bool collapse = false);
    void Clear();
    static bool IsOnline();
    /// To see how the game takes it.
    static void DebugDisconnect();
    static void DebugConnectionFailed();

    bool IsFpsActive = false;
    bool IsPingActive = false;

private:
    struct Row {
        std::string text;
        Color color;
    };

    void HearOfRoom();
    std::string DescribeConnection();

    StatCounter netIn{3}, netOut{3}, fps{3}, fps15SecAvg{15};
    std::deque<Row> log;
    std::set<std::string> rows;
    std::string info;
    float miniTimer = 0;
};
