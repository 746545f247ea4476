#pragma once

#include "engine/base/Ref.h"

#include <string>

struct TypeInfo;
template<class T>
class Description;

/// Something that is loaded from content and shared: it stays for as long as a `Ref` to it exists.
///
/// A class of assets is either a definition, whose file is JSON with its "type" and the fields that `Describe` lists,
/// or it reads its files itself in `static Ref<T> Import(const std::string& path)`, which throws if it can't.
class Asset : public Linked {
public:
    /// The file's name without folder and extension.
    std::string name;
    /// Empty for an asset that was made or copied.
    std::string path;

    /// Called when the described fields have been read or copied.
    virtual void OnFieldsRead() {}

private:
    friend class AssetStore;

    const TypeInfo* describedType = nullptr;
};
