#pragma once

#include "engine/assets/Content.h"
#include "engine/describe/Reading.h"
#include "engine/describe/TypeOf.h"

/// For the `Import` of an asset that comes from a JSON file with its fields as well as from other formats.
template<class T>
Ref<T> ReadDescribedFile(const std::string& path) {
    const std::string file = Content::Complete(path, {".json"});
    Json json = Content::ReadJson(file);
    const TypeInfo& type = TypeOf<T>();
    if (json.Get<std::string>("type", type.name) != type.name)
        throw JsonError("it is no " + type.name);
    json.Remove("type");

    Ref<T> asset = MakeLinked<T>();
    Reading reading(file);
    type.ReadFields(asset.Get(), json, reading);
    asset->OnFieldsRead();
    return asset;
}
