#pragma once

#include "engine/assets/Asset.h"
#include "engine/base/Bytes.h"

/// A file's content as it is. A path without an extension finds ".json", ".txt" and ".bytes".
class TextAsset : public Asset {
public:
    Bytes bytes;

    static Ref<TextAsset> Import(const std::string& path);

    std::string_view Text() const { return AsText(bytes); }
};
