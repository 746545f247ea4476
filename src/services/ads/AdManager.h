#pragma once

#include "core/SingletonBehaviour.h"

/// Loads and shows advertisements. It has no source of them yet, so none is ever on the screen.
class AdManager : public SingletonBehaviour<AdManager> {
public:
    void OnAwake() override;

    bool IsOpeningAd() const { return false; }
    bool IsPlayingAd() const { return false; }
};
