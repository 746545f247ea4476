#pragma once

#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"

/// Loads assets by their address: a path with folder and extension.
namespace AssetManager {

/// Empty, without a word, if nothing has that address: callers try several.
template<class T>
Ref<T> LoadByAddress(std::string_view address) {
    return Content::Exists(address) ? Assets::Load<T>(address) : nullptr;
}

} // namespace AssetManager
