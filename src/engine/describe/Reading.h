#pragma once

#include "engine/base/Ref.h"

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class Json;
class SceneObject;

/// Where a value is being read, so that links can be followed and faults named.
///
/// A record is read leniently (unknown members are ignored) but as a whole: a fault throws. Content is read strictly
/// but field by field: a fault is logged with file and field, and leaves that field as it was.
class Reading {
public:
    /// One step of the way to the value, for as long as it exists.
    class Step {
    public:
        Step(Reading& reading, std::string name);
        Step(const Step&) = delete;
        ~Step();

    private:
        Reading& reading;
    };

    Reading() = default;
    explicit Reading(std::string contentFile) : file(std::move(contentFile)) {}

    bool IsContent() const { return !file.empty(); }
    /// Logs or throws, as said above.
    void Fault(std::string_view what);
    /// Notes memory that the record is about to take, and throws when it has become too much: a few bytes that
    /// somebody sends can stand for a long list of large records.
    void Claim(std::size_t bytes);
    /// The object that a link's path names; throws if there is none. A name that no child has is sought further below.
    SceneObject& FindObject(std::string_view path) const;

    /// The object from which relative links start, and the one from which those with a leading "/" do.
    SceneObject* object = nullptr;
    SceneObject* top = nullptr;

private:
    std::string file;
    std::vector<std::string> steps;
    std::size_t claimed = 0;
    bool failed = false;
};

/// Leads the links inside something that is being copied into the copy. Links to the outside stay.
class LinkMap {
public:
    void Add(const Linked& original, Linked& copy) { copies.emplace(&original, &copy); }

    template<class T>
    Ref<T> Follow(const Ref<T>& link) const {
        Linked* copy = Find(link.Identity());
        return copy ? Ref<Linked>(copy).As<T>() : link;
    }

private:
    Linked* Find(const Linked* original) const;

    std::unordered_map<const Linked*, Linked*> copies;
};
