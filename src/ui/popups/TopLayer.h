#pragma once

#include "core/SingletonBehaviour.h"

#include <string>

/// One sheet above everything but the cover of a load: an advertisement, or the store's payment. While it is there,
/// what lies below gets neither pointer nor keys, and an open popup stays as it is.
class TopLayer : public SingletonBehaviour<TopLayer> {
public:
    static void Describe(Description<TopLayer>& d);

    /// Made from the template "Sheets/NAME", in place of the sheet that is open. Empty if there is no such template.
    Ref<SceneObject> Open(const std::string& name);
    void Close();

    static bool IsOpen();
    /// Whether the open sheet keeps the keys from this object.
    static bool Covers(const SceneObject& object);

private:
    Ref<SceneObject> root;
    Ref<SceneObject> sheet;
};
