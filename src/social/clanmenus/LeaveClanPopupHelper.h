#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

/// Takes the player out of the clan, once they have confirmed it.
class LeaveClanPopupHelper : public Component {
public:
    static inline Event<> OnClanLeft;

    static void Describe(Description<LeaveClanPopupHelper>& d);
    void LeaveClan();
};
