#include "engine/describe/Codec.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"

namespace {

const MethodInfo* FindBindable(const Component& component, std::string_view name) {
    static const TypeInfo common = [] {
        TypeInfo type;
        Description<Component>(type).Method("SetEnabled", &Component::SetEnabled);
        return type;
    }();
    const MethodInfo* own = component.Type().FindMethod(name);
    return own ? own : common.FindMethod(name);
}

const SceneObject& NearestWith(std::string_view typeName, const SceneObject& start) {
    for (const SceneObject* object = &start; object; object = object->Parent().Get())
        if (object->FindComponent(typeName))
            return *object;
    throw JsonError(fmt::format("there is no {} at or above \"{}\"", typeName, start.name));
}

BoundListener ReadBoundListener(const Json& json, const std::type_info* eventArgument, Reading& reading) {
    const std::string_view call = (json.IsText() ? json : json["call"]).AsText();
    const std::size_t dot = call.find('.');
    const SceneObject& object = json.Has("to") ? reading.FindObject(json["to"].AsText())
                                               : NearestWith(call.substr(0, dot), reading.FindObject("."));
    Component* target = object.FindComponent(call.substr(0, dot));
    const MethodInfo* method = target ? FindBindable(*target, call.substr(dot + 1)) : nullptr;
    if (!method)
        throw JsonError(fmt::format("\"{}\" has no method \"{}\"", object.name, call));

    BoundListener bound{target, method, nullptr};
    if (json.Has("with")) {
        if (!method->argument)
            throw JsonError(fmt::format("\"{}\" takes no argument", call));
        bound.argument = method->makeArgument();
        method->argument->read(bound.argument.get(), json["with"], reading);
    } else if (method->argument && (!eventArgument || *eventArgument != *method->argument->type)) {
        throw JsonError(fmt::format("\"{}\" needs an argument in \"with\"", call));
    }
    return bound;
}

} // namespace

long long Describing::ReadEnum(const Json& json, const EnumNames& names) {
    if (!json.IsText())
        return json.AsWhole();
    if (const std::optional<int> named = names.ValueOf(json.AsText()))
        return *named;
    if (const std::optional<long long> number = ParseNumber<long long>(json.AsText()))
        return *number;
    std::string known;
    for (const EnumNames::Entry& entry : names.Entries())
        known += (known.empty() ? "" : ", ") + entry.name;
    json.ThrowExpected("one of " + known);
}

long long Describing::ReadWholeKey(std::string_view key) {
    if (const std::optional<long long> number = ParseNumber<long long>(key))
        return *number;
    Json(key).ThrowExpected("a whole number");
}

Ref<Linked> Describing::ReadObjectLink(const Json& json, const Reading& reading, const std::type_info& wanted,
                                       bool (*fits)(Linked&)) {
    if (!reading.IsContent())
        throw JsonError("only content can link objects");
    // Not the object itself, as for ".": a template that is made a part of itself would never end.
    if (json.AsText().empty())
        return {};
    SceneObject& object = reading.FindObject(json.AsText());
    if (fits(object))
        return &object;
    for (Component* component : object.ComponentView())
        if (fits(*component))
            return component;
    throw JsonError(fmt::format("\"{}\" has no {}", json.AsText(), NameOfType(wanted)));
}

void Describing::ReadEvent(EventBase& event, const std::type_info* firstArgument, const Json& json, Reading& reading) {
    std::vector<BoundListener> bound;
    for (const Json& item : json.IsList() ? std::span(json.Items()) : std::span(&json, 1))
        bound.push_back(ReadBoundListener(item, firstArgument, reading));
    event.SetBoundListeners(std::move(bound));
}

void Describing::CopyEvent(EventBase& to, const EventBase& from, const LinkMap& links) {
    std::vector<BoundListener> bound = from.BoundListeners();
    for (BoundListener& listener : bound) {
        listener.target = links.Follow(listener.target);
        if (const std::shared_ptr<void> original = listener.argument) {
            listener.argument = listener.method->makeArgument();
            listener.method->argument->copy(listener.argument.get(), original.get(), links);
        }
    }
    to.SetBoundListeners(std::move(bound));
}
