#pragma once

#include "core/SingletonBehaviour.h"

#include <string>

/// A developer's way to make the ghosts that come with the game: a time trial whose ghost is kept here and not posted.
class CareerGhostRecorderHelper : public SingletonBehaviour<CareerGhostRecorderHelper> {
public:
    static void Describe(Description<CareerGhostRecorderHelper>& d);

    /// Begins such a time trial on the track that is open.
    void StartRecording();
    void EndRecording(std::string ghost);

    bool Recording = false;
    int lapCount = 3;
    /// The text of the last drive.
    std::string recordedGhost;

private:
    Routine Record(std::string trackID);
};
