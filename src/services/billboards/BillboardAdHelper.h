#pragma once

#include "engine/scene/Component.h"

class BillboardAdUnit;

/// Makes a board of the billboard service known, and turns its picture the right way round on a mirrored track.
class BillboardAdHelper : public Component {
public:
    static void Describe(Description<BillboardAdHelper>& d);

    void OnEnable() override;
    void OnDisable() override;

    Ref<BillboardAdUnit> quadMeshAdUnit;
    /// A board that stays empty while the service is off may then be left as it is.
    bool ignoreMirroringAdDisabled = false;

private:
    /// Does so again to undo it.
    void SetMirrored(bool isMirrored);
    void OnRaceEnd();
};
