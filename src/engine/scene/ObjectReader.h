#pragma once

#include "engine/describe/Reading.h"
#include "engine/documents/Json.h"

#include <deque>
#include <map>

class Component;
struct TypeInfo;

/// Builds the objects of one scene or template from JSON, outside every scene. First it builds all objects and
/// components, then it reads their fields, so that links can lead anywhere in the file.
class ObjectReader {
public:
    // They throw if the file as a whole is none of these. A fault further in is logged, and the rest is read.
    static SceneObject& ReadTemplate(const Json& json, const std::string& file);
    /// Gives the hidden object that stands for the scene.
    static SceneObject& ReadScene(const Json& json, const std::string& file);

private:
    struct UnreadField {
        Component* component;
        std::string_view name;
        const Json* value;
    };

    explicit ObjectReader(const std::string& file) : reading(file) {}

    SceneObject& Build(const Json& json, SceneObject* parent);
    SceneObject& Begin(const Json& json);
    /// The short names of a template and of those that it begins as, each with the list of changes that it stands for.
    const Json& OffersOf(const std::string& path);
    void TakeMember(SceneObject& object, const JsonMember& member, const Json& offers);
    /// False if objects have no such member.
    bool Apply(SceneObject& object, std::string_view member, const Json& value);
    void AddComponent(SceneObject& object, const Json& json);
    void Set(SceneObject& root, std::string_view key, const Json& value);
    void Defer(Component& component, const Json& fields);
    void Finish(SceneObject& top);
    void CheckLinks(const SceneObject& object);
    /// Whether the template itself leaves this field to those who use it.
    bool IsOffered(const TypeInfo& type, std::string_view field) const;
    template<class F>
    void Attempt(std::string place, F&& work);

    Reading reading;
    const Json* ownOffers = nullptr;
    std::deque<UnreadField> unread;
    std::map<std::string, Json> offersByTemplate;
};
