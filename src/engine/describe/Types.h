#pragma once

#include "engine/describe/TypeOf.h"

/// The types that content can name. Each folder adds its own in one visible list.
class Types {
public:
    /// Turns a model file into the JSON of a template; throws if it can't.
    using ModelReader = Json (*)(const std::string& path);

    static Types& Known();

    template<class T>
    TypeInfo& Add() {
        return Add(TypeOf<T>());
    }
    TypeInfo& Add(TypeInfo& type);
    const TypeInfo* Find(std::string_view name) const;
    const std::vector<const TypeInfo*>& All() const { return types; }

    /// Lets files that end in `extension` be used like templates.
    void AddModelFormat(std::string extension, ModelReader reader);
    ModelReader FindModelReader(std::string_view path) const;

private:
    std::vector<const TypeInfo*> types;
    std::vector<std::pair<std::string, ModelReader>> modelFormats;
};
