#pragma once

#include "core/SingletonBehaviour.h"

/// Puts the settings into effect that act on the engine: volumes, picture and language. It does so at the start and at
/// every change, and so is created after the managers of sound and music. F11 turns the full screen on and off.
class SettingsApplyController : public SingletonBehaviour<SettingsApplyController> {
public:
    /// After every change, whether or not there was anything to do. Tells the setting's id.
    static inline Event<std::string> OnSettingsApplied;

    void OnFrame() override;

protected:
    void OnAwake() override;

private:
    void Apply(const std::string& id);
};
