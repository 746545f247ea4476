#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class CharacterDef;

/// Stands on a kart whose drive is to become a ghost. It records nothing yet, and so raises neither event.
class GhostRecorder : public Component {
public:
    void SetFirstCareerTry() { isFirstCareerTry = true; }

    static inline Event<> OnFinishRecording;
    static inline Event<> OnSaveRecording;

    Ref<CharacterDef> character;
    bool isFirstCareerTry = false;
};
