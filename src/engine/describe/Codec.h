#pragma once

#include "engine/assets/Assets.h"
#include "engine/base/Event.h"
#include "engine/describe/Enums.h"
#include "engine/describe/Reading.h"
#include "engine/describe/TypeOf.h"
#include "engine/describe/Values.h"

#include <array>
#include <memory>
#include <optional>

/// Reads, writes and copies the values of one type. Callers use `Read`, `Write` and `Description`.
/// Null empties a list, a map, a link or an optional, and leaves any other value as it is.
template<class V>
struct Codec;

namespace Describing {

// clang-format off
template<class V> concept Scalar = std::is_arithmetic_v<V> || std::same_as<V, std::string> || std::same_as<V, Json>;
template<class V> concept Plain = std::is_class_v<V> && requires(V& value, const Json& json) { FromJson(json, value); };
template<class V> concept Record = !Plain<V> && requires { &V::Describe; };
template<class V> concept Map = requires { typename V::key_type; typename V::mapped_type; };
// clang-format on

/// For values without links inside.
template<class V>
struct Assigned {
    static void Copy(V& to, const V& from, const LinkMap&) { to = from; }
};

long long ReadEnum(const Json& json, const EnumNames& names);
long long ReadWholeKey(std::string_view key);
Ref<Linked> ReadObjectLink(const Json& json, const Reading& reading, const std::type_info& wanted,
                           bool (*fits)(Linked&));
void ReadEvent(EventBase& event, const std::type_info* firstArgument, const Json& json, Reading& reading);
void CopyEvent(EventBase& to, const EventBase& from, const LinkMap& links);

template<class V>
void ReadPart(V& value, const Json& json, Reading& reading, std::string name) {
    const Reading::Step step(reading, std::move(name));
    try {
        Codec<V>::Read(value, json, reading);
    } catch (const JsonError& error) {
        reading.Fault(error.what());
    }
}

/// For optionals and owning pointers: null is the unset value.
template<class Holder, class V, auto make>
struct HolderCodec {
    static void Read(Holder& holder, const Json& json, Reading& reading) {
        constexpr bool holdsText = std::same_as<V, std::string> || std::same_as<V, Json>;
        holder = Holder{};
        if (json.IsNull() || (!holdsText && json.IsText() && json.AsText().empty()))
            return;
        holder = make();
        reading.Claim(sizeof(V));
        Codec<V>::Read(*holder, json, reading);
    }
    static Json Write(const Holder& holder, Mark marks) { return holder ? Codec<V>::Write(*holder, marks) : Json(); }
    static void Copy(Holder& to, const Holder& from, const LinkMap& links) {
        to = from ? make() : Holder{};
        if (from)
            Codec<V>::Copy(*to, *from, links);
    }
};

// clang-format off
template<class V> std::optional<V> MakeOptional() { return std::optional<V>(std::in_place); }
template<class V> std::shared_ptr<V> MakeShared() { return std::make_shared<V>(); }
template<class V> std::unique_ptr<V> MakeUnique() { return std::make_unique<V>(); }
// clang-format on

template<class List, class V>
struct ListCodec {
    static void Read(List& list, const Json& json, Reading& reading) {
        if constexpr (requires { list.resize(0); }) {
            const std::size_t size = json.IsNull() ? 0 : json.Items().size();
            reading.Claim(size * sizeof(V));
            list.clear();
            list.resize(size);
        } else if (json.Items().size() != list.size()) {
            json.ThrowExpected("a list of " + std::to_string(list.size()));
        }
        for (std::size_t i = 0; i < list.size(); ++i) {
            if constexpr (std::same_as<V, bool>)
                list[i] = json.Items()[i].AsBool();
            else
                ReadPart(list[i], json.Items()[i], reading, std::to_string(i));
        }
    }
    static Json Write(const List& list, Mark marks) {
        Json json = Json::List();
        for (const V& item : list)
            json.Append(Codec<V>::Write(item, marks));
        return json;
    }
    static void Copy(List& to, const List& from, const LinkMap& links) {
        if constexpr (Scalar<V>) {
            to = from;
        } else {
            if constexpr (requires { to.resize(0); })
                to.resize(from.size());
            for (std::size_t i = 0; i < from.size(); ++i)
                Codec<V>::Copy(to[i], from[i], links);
        }
    }
};

} // namespace Describing

template<Describing::Scalar V>
struct Codec<V> : Describing::Assigned<V> {
    static void Read(V& value, const Json& json, Reading&) {
        if (!json.IsNull() || std::same_as<V, Json>)
            value = json.As<V>();
    }
    static Json Write(const V& value, Mark) { return Json(value); }
};

template<Describing::Plain V>
struct Codec<V> : Describing::Assigned<V> {
    static void Read(V& value, const Json& json, Reading&) {
        if (!json.IsNull())
            FromJson(json, value);
    }
    static Json Write(const V& value, Mark) { return ToJson(value); }
};

template<class V>
    requires std::is_enum_v<V>
struct Codec<V> : Describing::Assigned<V> {
    static void Read(V& value, const Json& json, Reading&) {
        if (!json.IsNull())
            value = static_cast<V>(Describing::ReadEnum(json, EnumNames::Of<V>()));
    }
    static Json Write(V value, Mark marks) {
        return HasMark(marks, Mark::ByName) ? Json(EnumName(value)) : Json(static_cast<long long>(value));
    }
};

/// A record that has an `OnFieldsRead()` hears when it has been read.
template<Describing::Record V>
struct Codec<V> {
    static void Read(V& record, const Json& json, Reading& reading) {
        if (json.IsNull())
            return;
        TypeOf<V>().ReadFields(&record, json, reading);
        if constexpr (requires { record.OnFieldsRead(); })
            record.OnFieldsRead();
    }
    static Json Write(const V& record, Mark) { return TypeOf<V>().WriteFields(&record); }
    static void Copy(V& to, const V& from, const LinkMap& links) {
        TypeOf<V>().CopyFields(&to, &from, links);
        if constexpr (requires { to.OnFieldsRead(); })
            to.OnFieldsRead();
    }
};

// clang-format off
template<class V> struct Codec<std::vector<V>> : Describing::ListCodec<std::vector<V>, V> {};
template<class V, std::size_t N> struct Codec<std::array<V, N>> : Describing::ListCodec<std::array<V, N>, V> {};
template<class V> struct Codec<std::optional<V>> : Describing::HolderCodec<std::optional<V>, V, &Describing::MakeOptional<V>> {};
template<class V> struct Codec<std::shared_ptr<V>> : Describing::HolderCodec<std::shared_ptr<V>, V, &Describing::MakeShared<V>> {};
template<class V> struct Codec<std::unique_ptr<V>> : Describing::HolderCodec<std::unique_ptr<V>, V, &Describing::MakeUnique<V>> {};
// clang-format on

template<>
struct Codec<Bytes> : Describing::Assigned<Bytes> {
    static void Read(Bytes& bytes, const Json& json, Reading&) { bytes = BytesFromJson(json); }
    static Json Write(const Bytes& bytes, Mark) { return BytesToJson(bytes); }
};

/// Keys are texts, whole numbers or enums by name.
template<Describing::Map M>
struct Codec<M> {
    using K = M::key_type;
    using V = M::mapped_type;

    static void Read(M& map, const Json& json, Reading& reading) {
        map.clear();
        if (json.IsNull())
            return;
        for (const JsonMember& member : json.Members())
            Describing::ReadPart(map[ReadKey(member.name)], member.value, reading, member.name);
    }
    static Json Write(const M& map, Mark marks) {
        Json json = Json::Object();
        for (const auto& [key, value] : map)
            json.Set(WriteKey(key), Codec<V>::Write(value, marks));
        return json;
    }
    static void Copy(M& to, const M& from, const LinkMap& links) {
        to.clear();
        for (const auto& [key, value] : from)
            Codec<V>::Copy(to[key], value, links);
    }

private:
    static K ReadKey(const std::string& name) {
        if constexpr (std::is_enum_v<K>)
            return static_cast<K>(Describing::ReadEnum(name, EnumNames::Of<K>()));
        else if constexpr (std::integral<K>)
            return Json(Describing::ReadWholeKey(name)).As<K>();
        else
            return K(name);
    }
    static std::string WriteKey(const K& key) {
        if constexpr (std::is_enum_v<K>)
            return EnumName(key);
        else if constexpr (std::integral<K>)
            return std::to_string(key);
        else
            return std::string(key);
    }
};

/// An asset stands as its path or inline; an object or component as the path to the object.
template<class T>
struct Codec<Ref<T>> {
    static void Read(Ref<T>& link, const Json& json, Reading& reading) {
        if (json.IsNull()) {
            link = nullptr;
        } else if constexpr (std::derived_from<T, Asset>) {
            link = Assets::ReadLink(Assets::KindOf<T>(), json, reading).template As<T>();
        } else {
            const auto fits = [](Linked& candidate) { return dynamic_cast<T*>(&candidate) != nullptr; };
            link = Describing::ReadObjectLink(json, reading, typeid(T), fits).template As<T>();
        }
    }
    static Json Write(const Ref<T>& link, Mark) {
        if constexpr (std::derived_from<T, Asset>)
            return link && !link->Asset::path.empty() ? Json(link->Asset::path) : Json();
        else
            return {};
    }
    static void Copy(Ref<T>& to, const Ref<T>& from, const LinkMap& links) { to = links.Follow(from); }
};

/// One listener or a list of them: "Menu.Close", or {"call": "Switch.Set", "with": true, "to": "../Door"}. Without "to"
/// it is the nearest such component at or above the object. All have "SetEnabled", and a transform has "SetActive".
template<class... A>
struct Codec<Event<A...>> {
    static void Read(Event<A...>& event, const Json& json, Reading& reading) {
        const std::type_info* arguments[] = {&typeid(A)..., nullptr};
        Describing::ReadEvent(event, arguments[0], json, reading);
    }
    static Json Write(const Event<A...>&, Mark) { return Json::List(); }
    static void Copy(Event<A...>& to, const Event<A...>& from, const LinkMap& links) {
        Describing::CopyEvent(to, from, links);
    }
};
