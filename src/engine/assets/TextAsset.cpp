/*
 * Loads a file's bytes unparsed into a fresh asset; a missing file throws, as imports must.
 */
#include "engine/assets/TextAsset.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"

Ref<TextAsset> TextAsset::Import(const std::string& path) {
    const Ref<TextAsset> asset = Assets::Make<TextAsset>();
    asset->bytes = Content::ReadBytes(Content::Complete(path, {".json", ".txt", ".bytes"}));
    return asset;
}
