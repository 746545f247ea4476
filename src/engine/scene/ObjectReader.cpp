/*
 * Builds object trees from JSON in two steps. Build makes the objects, hangs them under their
 * parents and applies the members that objects themselves have, while the fields of components are
 * queued in `unread`. Finish reads that queue once the whole tree stands, so a link can name an
 * object that comes later in the document. Attempt wraps the single steps, so that a failure is
 * reported with its place. The queue points into the JSON and the offers, which must stay in place
 * until Finish is done.
 */
#include "engine/scene/ObjectReader.h"

#include "engine/assets/Content.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/describe/Types.h"
#include "engine/scene/Life.h"

#include <algorithm>

namespace {

constexpr std::string_view rectTypeName = "RectTransform";

const TypeInfo& TypeNamed(std::string_view name) {
    const TypeInfo* type = Types::Known().Find(name);
    if (!type)
        throw JsonError(fmt::format("there is no type \"{}\"", name));
    return *type;
}

Component& ComponentNamed(const SceneObject& object, std::string_view typeName) {
    Component* component = object.FindComponent(typeName == "rect" ? rectTypeName : typeName);
    if (!component)
        throw JsonError(fmt::format("\"{}\" has no {}", object.name, typeName));
    return *component;
}

/// Those below that only have the layer from above follow; those with one of their own keep it.
void ChangeLayer(SceneObject& object, Layer from, Layer to) {
    // An object with another layer also shields what is below it: when 0 becomes 5, a child on 3
    // stays, and so does its own child on 0.
    if (object.GetLayer() != from)
        return;
    object.SetLayer(to);
    for (SceneObject* child : object.ChildView())
        ChangeLayer(*child, from, to);
}

// "A/B/Text" at '/' gives "A/B" and "Text". Without a separator the first part is empty and the
// second is the whole text.
std::pair<std::string_view, std::string_view> SplitAtLast(std::string_view text, char separator) {
    const std::size_t at = text.rfind(separator);
    if (at == std::string_view::npos)
        return {{}, text};
    return {text.substr(0, at), text.substr(at + 1)};
}

/// Of two members that say the same thing, one would be ignored without a word.
void CheckRect(const Json& rect) {
    const auto refuse = [&](std::string_view member, std::initializer_list<std::string_view> others) {
        for (const std::string_view other : others)
            if (rect.Has(member) && rect.Has(other))
                throw JsonError(fmt::format("\"{}\" contradicts \"{}\"", member, other));
    };
    refuse("stretch", {"anchor", "anchorMin", "anchorMax", "offsetMin", "offsetMax", "anchoredPosition", "sizeDelta"});
    refuse("anchor", {"anchorMin", "anchorMax", "pivot"});
    // Position and size are refused only when both offsets are there; a single offset may stand
    // beside them.
    if (rect.Has("offsetMin"))
        refuse("offsetMax", {"anchoredPosition", "sizeDelta"});
    if (rect.Has("anchorMin") && rect.Has("anchorMax")) {
        // From 0.8 to 0.2 the span is -0.6 and is refused; equal anchors give 0 and pass.
        const Vec2 span = Read<Vec2>(rect["anchorMax"]) - Read<Vec2>(rect["anchorMin"]);
        if (span.x < 0 || span.y < 0)
            throw JsonError("\"anchorMin\" lies beyond \"anchorMax\"");
    }
}

} // namespace

SceneObject& ObjectReader::ReadTemplate(const Json& json, const std::string& file) {
    ObjectReader reader(file);
    // Kept for CheckLinks, which lets a template leave a link empty if it offers it.
    reader.ownOffers = json.Find("offers");
    SceneObject& root = reader.Build(json, nullptr);
    if (root.name.empty())
        root.name = Content::NameOf(file);
    reader.Finish(root);
    return root;
}

SceneObject& ObjectReader::ReadScene(const Json& json, const std::string& file) {
    if (!json.IsList())
        json.ThrowExpected("a list of objects");
    ObjectReader reader(file);
    SceneObject& top = Life::NewSceneTop(Content::NameOf(file));
    // Goes through the same path as the children of an object, so each entry is attempted on its
    // own.
    reader.Apply(top, "children", json);
    reader.Finish(top);
    return top;
}

template<class F>
void ObjectReader::Attempt(std::string place, F&& work) {
    // Made outside the `try`, so that the place is still on record when the fault is reported.
    const Reading::Step step(reading, std::move(place));
    try {
        work();
    } catch (const std::exception& error) {
        reading.Fault(error.what());
    }
}

SceneObject& ObjectReader::Build(const Json& json, SceneObject* parent) {
    SceneObject& object = Begin(json);
    if (parent) {
        // Comes before the members, so that a "layer" of the object's own wins over the one from
        // its parent.
        ChangeLayer(object, Layer{}, parent->GetLayer());
        Life::Attach(object, *parent);
        Life::Settle(object);
    }
    const Json& offers = OffersOf(json.Get<std::string>("use"));
    // Only a root may have "offers"; further down it is treated like any other member.
    for (const JsonMember& member : json.Members())
        if (member.name != "use" && member.name != "set" && (member.name != "offers" || parent))
            Attempt(member.name, [&] { TakeMember(object, member, offers); });
    // Comes after all members, so that the changes can reach components and children that those
    // have added.
    if (const Json* changes = json.Find("set"))
        Attempt("set", [&] {
            for (const JsonMember& change : changes->Members())
                Attempt(change.name, [&] { Set(object, change.name, change.value); });
        });
    return object;
}

SceneObject& ObjectReader::Begin(const Json& json) {
    if (!json.IsObject())
        json.ThrowExpected("an object");
    if (const Json* used = json.Find("use"))
        return Life::CopyTree(reading.FindObject("@" + used->AsText()));
    // The kind of transform is settled here, since an object keeps the one it is made with. A copy
    // has its template's, whatever "rect" says.
    return Life::NewObject("", json.Has("rect") ? TypeNamed(rectTypeName) : TypeOf<Transform>());
}

const Json& ObjectReader::OffersOf(const std::string& path) {
    // The entry exists before the recursion, so templates that use each other in a circle end at
    // the second visit. `offers` must stay valid while the recursion adds entries.
    const auto [entry, isNew] = offersByTemplate.try_emplace(path, Json::Object());
    Json& offers = entry->second;
    // Objects without a template and models have no offers to read, so the entry stays empty.
    if (!isNew || path.empty() || Types::Known().FindModelReader(path))
        return offers;
    const Json json = Content::ReadJson(Content::Complete(path, {".json"}));
    // Starts from what the used template offers; the template's own offers then replace those of
    // the same name. A single change is wrapped in a list, so that TakeMember can treat one and
    // several alike.
    offers = OffersOf(json.Get<std::string>("use"));
    if (const Json* own = json.Find("offers"))
        for (const auto& [name, changes] : own->Members())
            offers.Set(name, changes.IsList() ? changes : Json::List({changes}));
    return offers;
}

void ObjectReader::TakeMember(SceneObject& object, const JsonMember& member, const Json& offers) {
    // Offers go before the object's own members, so an offered "name" sets what the template says
    // instead.
    if (const Json* changes = offers.Find(member.name)) {
        for (const Json& change : changes->Items())
            Set(object, change.AsText(), member.value);
    } else if (!Apply(object, member.name, member.value)) {
        std::string offered;
        for (const JsonMember& offer : offers.Members())
            offered += (offered.empty() ? "; its template offers " : ", ") + offer.name;
        throw JsonError("objects have no such member" + offered);
    }
}

// Returns false only for a member it doesn't know; a wrong value throws.
bool ObjectReader::Apply(SceneObject& object, std::string_view member, const Json& value) {
    Transform& transform = *object.transform;
    if (member == "name") {
        object.name = value.AsText();
    } else if (member == "active") {
        object.SetActive(value.AsBool());
    } else if (member == "layer") {
        ChangeLayer(object, object.GetLayer(), Read<Layer>(value));
    } else if (member == "tag") {
        object.tag = Read<Tag>(value);
    } else if (member == "position") {
        transform.SetLocalPosition(Read<Vec3>(value));
    } else if (member == "rotation") {
        transform.SetLocalRotation(Read<Quat>(value));
    } else if (member == "scale") {
        // A plain number scales all axes alike: 2 becomes (2, 2, 2).
        transform.SetLocalScale(value.IsNumber() ? Vec3::one * value.As<float>() : Read<Vec3>(value));
    } else if (member == "rect") {
        // Queued before the check, so a contradiction doesn't take the fields off the queue.
        Defer(ComponentNamed(object, member), value);
        CheckRect(value);
    } else if (member == "components") {
        for (const Json& component : value.Items())
            Attempt(object.name, [&] { AddComponent(object, component); });
    } else if (member == "children") {
        for (const Json& child : value.Items())
            Attempt(child["name"].IsText() ? child["name"].AsText() : "?", [&] { Build(child, &object); });
    } else {
        return false;
    }
    return true;
}

void ObjectReader::AddComponent(SceneObject& object, const Json& json) {
    Defer(Life::NewComponent(object, TypeNamed(json["type"].AsText())), json);
}

void ObjectReader::Set(SceneObject& root, std::string_view key, const Json& value) {
    // "Panel/Text.color" gives the head "Panel/Text" and the field "color". If no object of that
    // path takes the field, the head is split again into the object "Panel" and its component
    // "Text".
    const auto [head, field] = SplitAtLast(key, '.');
    Reading within;
    within.object = within.top = &root;

    // "Text.active" means the object of that name, "Text.color" the component: objects' own members go first.
    SceneObject* named = nullptr;
    try {
        named = &within.FindObject(head);
    } catch (const JsonError&) {
    }
    if (named && Apply(*named, field, value))
        return;
    const auto [path, typeName] = SplitAtLast(head, '/');
    // Stands behind the values queued earlier for the same field, so Finish reads it later and it
    // wins.
    unread.push_back({&ComponentNamed(within.FindObject(path), typeName), field, &value});
}

void ObjectReader::Defer(Component& component, const Json& fields) {
    for (const JsonMember& field : fields.Members())
        if (field.name != "type")
            unread.push_back({&component, field.name, &field.value});
}

void ObjectReader::Finish(SceneObject& top) {
    // Only now is the tree complete enough to look up links from its top.
    reading.top = &top;
    for (const auto& [component, name, value] : unread) {
        const TypeInfo& type = component->Type();
        reading.object = component->object.Get();
        Attempt(component->object->Path() + "/" + type.name, [&] {
            if (type.ReadField(dynamic_cast<void*>(component), name, *value, reading))
                return;
            // "enabled" belongs to every component and is tried only after the type's own fields.
            if (name != "enabled")
                throw JsonError(fmt::format("there is no field \"{}\"", name));
            component->SetEnabled(value->AsBool());
        });
    }
    Life::TellFieldsRead(top);
    // Comes after OnFieldsRead, so links that a component sets there count as present.
    CheckLinks(top);
}

void ObjectReader::CheckLinks(const SceneObject& object) {
    for (const Component* component : object.ComponentView()) {
        const TypeInfo& type = component->Type();
        for (const std::string_view field : type.MissingLinks(dynamic_cast<const void*>(component)))
            if (!IsOffered(type, field))
                reading.Fault(fmt::format("{}/{}.{}: the link is needed", object.Path(), type.name, field));
    }
    for (const SceneObject* child : object.ChildView())
        CheckLinks(*child);
}

// An offer of "Arm/Follow.target" covers the field "target" of type "Follow". Only the part after
// the last '/' is compared, so it covers every component of that type in the tree.
bool ObjectReader::IsOffered(const TypeInfo& type, std::string_view field) const {
    const std::string wanted = fmt::format("{}.{}", type.name, field);
    return ownOffers && std::ranges::any_of(ownOffers->Members(), [&](const JsonMember& offer) {
               return offer.value.IsText() && SplitAtLast(offer.value.AsText(), '/').second == wanted;
           });
}
