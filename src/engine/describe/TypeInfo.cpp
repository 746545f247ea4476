#include "engine/describe/TypeInfo.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/describe/Reading.h"
#include "engine/documents/Json.h"

#include <algorithm>
#include <cxxabi.h>

namespace {

struct FoundField {
    const FieldInfo* info = nullptr;
    void* value = nullptr;
};

/// Hands each field and its value to `visit`, a base's fields first.
template<class F>
void ForEachField(const TypeInfo& type, const void* self, F&& visit) {
    if (type.base)
        ForEachField(*type.base, type.toBase(const_cast<void*>(self)), visit);
    for (const FieldInfo& field : type.fields)
        visit(field, field.In(self));
}

FoundField FindField(const TypeInfo& type, void* self, std::string_view name, bool inAnyCase) {
    FoundField exact, similar;
    ForEachField(type, self, [&](const FieldInfo& field, void* value) {
        if (field.name == name)
            exact = {&field, value};
        else if (inAnyCase && !similar.info && EqualsIgnoringCase(field.name, name))
            similar = {&field, value};
    });
    return exact.info ? exact : similar;
}

} // namespace

std::string NameOfType(const std::type_info& type) {
    const std::unique_ptr<char, decltype(&std::free)> spelled(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
    const std::string_view name = spelled ? spelled.get() : type.name();
    const std::size_t scope = name.rfind("::", name.find('<'));
    return std::string(scope == std::string_view::npos ? name : name.substr(scope + 2));
}

bool TypeInfo::HasField(std::string_view fieldName) const {
    return std::ranges::find(fields, fieldName, &FieldInfo::name) != fields.end() ||
           (base && base->HasField(fieldName));
}

const MethodInfo* TypeInfo::FindMethod(std::string_view methodName) const {
    for (const MethodInfo& method : methods)
        if (method.name == methodName)
            return &method;
    return base ? base->FindMethod(methodName) : nullptr;
}

void TypeInfo::ReadFields(void* self, const Json& json, Reading& reading) const {
    for (const JsonMember& member : json.Members()) {
        const bool namesThisType = member.name == "type" && member.value == Json(name);
        if (reading.IsContent() && namesThisType)
            continue;
        if (!ReadField(self, member.name, member.value, reading) && reading.IsContent())
            reading.Fault(fmt::format("{} has no field \"{}\"", name, member.name));
    }
}

bool TypeInfo::ReadField(void* self, std::string_view fieldName, const Json& json, Reading& reading) const {
    const auto [field, value] = FindField(*this, self, fieldName, !reading.IsContent());
    if (!field)
        return false;
    const Reading::Step step(reading, std::string(fieldName));
    try {
        if (HasMark(field->marks, Mark::AsJsonText) && json.IsText())
            field->value->read(value, json.AsText().empty() ? Json() : Json::ParseOrThrow(json.AsText()), reading);
        else
            field->value->read(value, json, reading);
    } catch (const JsonError& error) {
        reading.Fault(error.what());
    }
    return true;
}

Json TypeInfo::WriteFields(const void* self) const {
    Json object = Json::Object();
    ForEachField(*this, self, [&](const FieldInfo& field, const void* value) {
        if (HasMark(field.marks, Mark::NeverWritten))
            return;
        Json json = field.value->write(value, field.marks);
        if (!json.IsNull())
            object.Set(field.name, HasMark(field.marks, Mark::AsJsonText) ? Json(json.Text()) : std::move(json));
        else if (!HasMark(field.marks, Mark::OmitUnset))
            object.Set(field.name, HasMark(field.marks, Mark::EmptyTextIfUnset) ? Json("") : Json());
    });
    return object;
}

std::vector<std::string_view> TypeInfo::MissingLinks(const void* self) const {
    std::vector<std::string_view> missing;
    ForEachField(*this, self, [&](const FieldInfo& field, const void* value) {
        if (HasMark(field.marks, Mark::Required) && field.value->isEmptyLink(value))
            missing.push_back(field.name);
    });
    return missing;
}

void TypeInfo::CopyFields(void* to, const void* from, const LinkMap& links) const {
    if (base)
        base->CopyFields(toBase(to), toBase(const_cast<void*>(from)), links);
    for (const FieldInfo& field : fields)
        field.value->copy(field.In(to), field.In(from), links);
}
