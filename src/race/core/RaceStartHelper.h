#pragma once

/// Agrees the moment of the start. Every device counts down to one time in the room's data, so all karts of an online
/// race are released together; offline races do the same on their own room.
class RaceStartHelper {
public:
    void Init();
    /// Each frame until the start.
    void Update();
    /// Offline it drops what is left of the intro.
    void TrySkipIntro();

    /// On the server's clock; 0 while it is not known.
    double StartAt() const;
    /// Online only the server decides.
    void SetStartAt(double time);
    /// The earlier start that holds when everybody has skipped the intro.
    double SkipStartAt() const;
    void SetSkipStartAt(double time);
    double TimeLeft() const;

    bool CanStartCountdown() const { return canStartCountdown; }
    bool CanStartRace() const { return canStartRace; }
    bool Skipped() const { return skipped; }

    void SetReady();
    bool IsAllPlayersReady() const;
    bool HasAllPlayersSkipped() const;
    /// The earliest start that leaves room for a whole countdown on every device.
    double GetStartTime() const;

private:
    bool canStartCountdown = false;
    bool canStartRace = false;
    bool inited = false;
    bool skipped = false;
};
