#include "engine/describe/Reading.h"

#include "engine/assets/Assets.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/documents/Json.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

namespace {

constexpr std::size_t largestRecord = std::size_t{8} << 20;

/// The child of that name, or else the first object of that name further below.
SceneObject* FindBelow(const SceneObject& parent, std::string_view name) {
    for (SceneObject* child : parent.ChildView())
        if (child->name == name)
            return child;
    for (SceneObject* child : parent.ChildView())
        if (SceneObject* found = child->Find(name).Get())
            return found;
    return nullptr;
}

bool HasTwin(const SceneObject& object) {
    const Ref<SceneObject> parent = object.Parent();
    return parent && std::ranges::count(parent->ChildView(), object.name, &SceneObject::name) > 1;
}

SceneObject& LoadTemplate(std::string_view path) {
    try {
        return *Assets::LoadOrThrow(Assets::KindOf<SceneObject>(), path).As<SceneObject>();
    } catch (const std::exception& error) {
        throw JsonError(error.what());
    }
}

} // namespace

Reading::Step::Step(Reading& reading, std::string name) : reading(reading) {
    reading.steps.push_back(std::move(name));
}

Reading::Step::~Step() {
    reading.steps.pop_back();
}

void Reading::Fault(std::string_view what) {
    // On its way out a record's fault passes every field around it; only the innermost says where it is.
    std::string place;
    if (!failed)
        for (const std::string& step : steps)
            place += step + (&step == &steps.back() ? ": " : ".");
    if (IsContent()) {
        Log::Error(fmt::format("{}: {}{}", file, place, what));
        return;
    }
    failed = true;
    throw JsonError(place + std::string(what));
}

void Reading::Claim(std::size_t bytes) {
    claimed += bytes;
    if (!IsContent() && claimed > largestRecord)
        throw JsonError("the record is too large");
}

SceneObject& Reading::FindObject(std::string_view path) const {
    if (path.starts_with('@'))
        return LoadTemplate(path.substr(1));
    SceneObject* found = path.starts_with('/') ? top : object;
    for (const std::string_view name : Split(path, '/')) {
        if (!found || name.empty() || name == ".")
            continue;
        if (name == "..")
            found = found == top ? nullptr : found->Parent() ? found->Parent().Get() : top;
        else if (SceneObject* below = FindBelow(*found, name); below || found != top || name != top->name)
            found = below;
        if (found && name != ".." && HasTwin(*found))
            throw JsonError(fmt::format("\"{}\" leads to two siblings named \"{}\"", path, name));
    }
    if (!found)
        throw JsonError(fmt::format("there is no object \"{}\"", path));
    return *found;
}

Linked* LinkMap::Find(const Linked* original) const {
    const auto found = copies.find(original);
    return found == copies.end() ? nullptr : found->second;
}
