#include "engine/describe/Types.h"

#include "engine/base/Log.h"

Types& Types::Known() {
    static Types known;
    return known;
}

TypeInfo& Types::Add(TypeInfo& type) {
    if (const TypeInfo* namesake = Find(type.name); !namesake)
        types.push_back(&type);
    else if (namesake != &type)
        Log::Error(fmt::format("two types are named {}", type.name));
    return type;
}

const TypeInfo* Types::Find(std::string_view name) const {
    for (const TypeInfo* type : types)
        if (type->name == name)
            return type;
    return nullptr;
}

void Types::AddModelFormat(std::string extension, ModelReader reader) {
    if (!FindModelReader(extension))
        modelFormats.emplace_back(std::move(extension), reader);
}

Types::ModelReader Types::FindModelReader(std::string_view path) const {
    for (const auto& [extension, reader] : modelFormats)
        if (path.ends_with(extension))
            return reader;
    return nullptr;
}
