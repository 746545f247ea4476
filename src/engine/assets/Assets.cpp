/*
 * Loads things from content once and hands out the same one while it lives. A request goes through
 * `LoadIfOfKind`, which puts the file's name into errors, to the store; that looks for a living
 * thing of the right kind and otherwise imports it or reads it as a JSON definition. Failures
 * travel as exceptions up to `Load` and `LoadAll`, which log them. Inline assets, fresh ones and
 * copies are made by the same helpers but are never entered in the store.
 */
#include "engine/assets/Assets.h"

#include "engine/assets/Content.h"
#include "engine/base/Log.h"
#include "engine/describe/Reading.h"
#include "engine/describe/Types.h"
#include "engine/render/Shader.h"
#include "engine/scene/Life.h"

#include <algorithm>
#include <map>

/// What has been loaded, by path. One path can give several things, as a picture gives a texture and a sprite.
class AssetStore {
public:
    Ref<Linked> Load(const Assets::Kind& kind, const std::string& path) {
        // An entry whose thing has been destroyed is passed over, and so is one of another kind;
        // the load below then adds a further entry under the same path.
        for (auto [entry, end] = entries.equal_range(path); entry != end; ++entry)
            if (entry->second.thing && kind.fits(*entry->second.thing))
                return entry->second.thing;
        return kind.import ? Import(kind, path) : LoadDefinition(kind, path);
    }

    template<class Test>
    bool ReleaseIf(Test test) {
        // The entries leave the map before anything is destroyed, so that whatever a destructor
        // sets off doesn't meet a map in the middle of being changed.
        std::vector<Ref<Linked>> going;
        std::erase_if(entries, [&](auto& entry) {
            if (!test(entry.first, entry.second))
                return false;
            going.push_back(entry.second.thing);
            return true;
        });
        for (const Ref<Linked>& thing : going)
            Release(thing);
        return !going.empty();
    }

    struct Entry {
        Ref<Linked> thing;
        /// The store's own handle, and those by which a template's parts link each other.
        int ownHandles = 1;

        /// Shaders are small, and take long to compile again.
        bool IsUnused() const {
            // If a template's parts link each other twice, `ownHandles` is 3 with the store's own.
            // A count of 3 then means that nobody else holds it, and 4 that somebody does.
            return !thing || (!dynamic_cast<Shader*>(thing.Get()) && HandlesTo(*thing) <= ownHandles);
        }
    };

    int Count() const { return static_cast<int>(entries.size()); }

    static Ref<Asset> Make(const TypeInfo& type) {
        // A type without `create`, or one that creates something other than an asset, ends in the
        // error below.
        const Ref<Asset> asset = type.create ? OwnByHandles(type.create()).As<Asset>() : nullptr;
        if (!asset)
            throw JsonError(fmt::format("no asset can be made of the type {}", type.name));
        // `Copy` and `ReadFields` rely on this being set. It is private to `Asset`, whose friend
        // is the global `AssetStore`, so this class can't move into the unnamed namespace.
        asset->describedType = &type;
        return asset;
    }

    static Ref<Asset> Copy(const Asset& original) {
        // Only assets that came from `Make` know their type; one that an import built in another
        // way is refused here.
        if (!original.describedType)
            throw std::logic_error(fmt::format("the asset \"{}\" can't be copied", original.name));
        const Ref<Asset> copy = Make(*original.describedType);
        copy->name = original.name;
        // The cast to `void*` gives the address of the complete object, even where `Asset` is a
        // base that lies elsewhere in it. The path isn't copied, so the copy doesn't pass for the
        // file's asset.
        original.describedType->CopyFields(dynamic_cast<void*>(copy.Get()), dynamic_cast<const void*>(&original), {});
        copy->OnFieldsRead();
        return copy;
    }

    /// Of the type that `json` names, or else of the one that is asked for.
    static Ref<Asset> MakeFor(const Json& json, const Assets::Kind& kind) {
        if (!json.IsObject())
            json.ThrowExpected("an object");
        const TypeInfo* named = json["type"].IsText() ? Types::Known().Find(json["type"].AsText()) : nullptr;
        // An unknown type is an error only if the class that is asked for has no field "type" of
        // its own. If it has one, the text may be that field's value, and the asset is made as
        // that class.
        if (!named && json["type"].IsText() && !kind.type().HasField("type"))
            json["type"].ThrowExpected("a known type");
        return Make(named ? *named : kind.type());
    }

    static void ReadFields(Asset& asset, const Json& json, Reading& reading) {
        asset.describedType->ReadFields(dynamic_cast<void*>(&asset), json, reading);
        asset.OnFieldsRead();
    }

private:
    // Counts a template as a whole: a handle to a child or a component keeps it in use just as one
    // to its root does.
    static int HandlesTo(Linked& thing) {
        int handles = thing.GetAnchor().Handles();
        if (const auto* object = dynamic_cast<SceneObject*>(&thing)) {
            for (Component* component : object->ComponentView())
                handles += HandlesTo(*component);
            for (SceneObject* child : object->ChildView())
                handles += HandlesTo(*child);
        }
        return handles;
    }

    static void Release(const Ref<Linked>& thing) {
        if (SceneObject* object = thing.As<SceneObject>().Get())
            Life::Release(*object);
        else
            delete thing.Get();
    }

    static void Name(Asset& asset, const std::string& path) {
        asset.path = path;
        // A name that the import has set itself is kept.
        if (asset.name.empty())
            asset.name = Content::NameOf(path);
    }

    Ref<Linked> Import(const Assets::Kind& kind, const std::string& path) {
        // The import function is part of the request, so an import may load another kind from its
        // own path. Only the same kind from the same path, while it is still being imported, is a
        // circle.
        const std::pair request(path, kind.import);
        if (std::ranges::find(importing, request) != importing.end())
            throw std::runtime_error("it needs itself");
        importing.push_back(request);
        // A `shared_ptr` runs its deleter even for a null pointer, so the request is taken off
        // again on return as well as when the import throws.
        const std::shared_ptr<void> untilImported(nullptr, [this](void*) { importing.pop_back(); });

        Ref<Linked> thing = kind.import(path);
        if (const Ref<Asset> asset = thing.As<Asset>())
            Name(*asset, path);
        // Counted before the move, while `thing` is the one handle on this side; the entry's
        // handle then takes its place and the number stays right.
        const int ownHandles = dynamic_cast<SceneObject*>(&*thing) ? HandlesTo(*thing) : 1;
        return entries.emplace(path, Entry{std::move(thing), ownHandles})->second.thing;
    }

    Ref<Linked> LoadDefinition(const Assets::Kind& kind, const std::string& path) {
        const std::string file = Content::Complete(path, {".json"});
        const Json json = Content::ReadJson(file);
        const Ref<Asset> asset = MakeFor(json, kind);
        // Checked before the entry is made, so asking for the wrong class leaves nothing in the
        // store.
        if (!kind.fits(*asset))
            return {};
        Name(*asset, path);
        // Known before its fields are read, so that definitions can link each other.
        const auto entry = entries.emplace(path, Entry{asset});
        try {
            Reading reading(file);
            ReadFields(*asset, json, reading);
        } catch (...) {
            // An asset whose fields couldn't be read must not be found by the next load, which
            // tries the file again instead.
            entries.erase(entry);
            throw;
        }
        return asset;
    }

    std::multimap<std::string, Entry, std::less<>> entries;
    std::vector<std::pair<std::string, decltype(Assets::Kind::import)>> importing;
};

namespace {

constexpr std::string_view orderFile = "Order.json";

AssetStore store;

// Makes "a/b.json" and "a/b" the same key, so that files from a folder listing and paths in code
// share one entry.
std::string WithoutJsonExtension(std::string_view path) {
    constexpr std::string_view extension = ".json";
    return std::string(path.ends_with(extension) ? path.substr(0, path.size() - extension.size()) : path);
}

/// The things in a model load each other, and the first that fails has named the file already.
bool NamesFile(std::string_view message, std::string_view path) {
    // The message "a/b.x#One: broken" and the path "a/b.x#Two" both come down to "a/b.x", so the
    // file isn't named a second time.
    return message.substr(0, message.find_first_of("#:")) == path.substr(0, path.find('#'));
}

/// Empty if the file is a definition of another class.
Ref<Linked> LoadIfOfKind(const Assets::Kind& kind, std::string_view path) {
    try {
        return store.Load(kind, WithoutJsonExtension(path));
    } catch (const std::exception& error) {
        const std::string file = Content::Complete(path, {".json"});
        if (NamesFile(error.what(), file))
            throw;
        throw std::runtime_error(fmt::format("{}: {}", file, error.what()));
    }
}

std::vector<std::string> FilesInOrder(std::string_view folder) {
    const std::string orderPath = fmt::format("{}/{}", folder, orderFile);
    std::vector<std::string> files = Content::List(folder);
    // This also takes the order file itself out of the list, so it is never loaded as an asset.
    if (std::erase(files, orderPath) == 0)
        return files;
    try {
        const std::vector<Json> names = Content::ReadJson(orderPath).Items();
        // The key is the position in the list of names, and unlisted files all get its size. With
        // the names b, a and the files a, b, c the keys are 1, 0, 2, which gives b, a, c. Being
        // stable, the sort leaves unlisted files sorted by path.
        std::ranges::stable_sort(files, {}, [&](const std::string& file) {
            return std::ranges::find(names, Json(Content::NameOf(file))) - names.begin();
        });
    } catch (const std::exception& error) {
        // An unreadable order costs only the order: the files are still returned as listed.
        Log::Error(fmt::format("{}: {}", orderPath, error.what()));
    }
    return files;
}

} // namespace

Ref<Linked> Assets::LoadOrThrow(const Kind& kind, std::string_view path) {
    Ref<Linked> thing = LoadIfOfKind(kind, path);
    if (!thing)
        throw std::runtime_error(fmt::format("{}: it is no {}", path, kind.type().name));
    return thing;
}

Ref<Linked> Assets::Load(const Kind& kind, std::string_view path) {
    try {
        return LoadOrThrow(kind, path);
    } catch (const std::exception& error) {
        Log::Error(error.what());
        return {};
    }
}

std::vector<Ref<Linked>> Assets::LoadAll(const Kind& kind, std::string_view folder) {
    std::vector<Ref<Linked>> all;
    for (const std::string& file : FilesInOrder(folder)) {
        try {
            // A definition can only be a JSON file, while an import is offered each file.
            // Definitions of other classes come back empty and are left out without a word; a file
            // that fails is logged and the rest go on.
            if (kind.import || file.ends_with(".json"))
                if (Ref<Linked> thing = LoadIfOfKind(kind, file))
                    all.push_back(std::move(thing));
        } catch (const std::exception& error) {
            Log::Error(error.what());
        }
    }
    return all;
}

Ref<Linked> Assets::ReadLink(const Kind& kind, const Json& json, Reading& reading) {
    if (!reading.IsContent())
        throw JsonError("only content can link assets");
    try {
        // A text is a path and gives the shared asset. Anything else is read as an inline asset,
        // which has no path and belongs to this link alone.
        if (json.IsText())
            return LoadOrThrow(kind, json.AsText());
        const Ref<Asset> asset = AssetStore::MakeFor(json, kind);
        if (!kind.fits(*asset))
            json["type"].ThrowExpected(kind.type().name);
        AssetStore::ReadFields(*asset, json, reading);
        return asset;
    } catch (const std::exception& error) {
        // Whatever standard exception the loading threw, the reader of the outer document gets a
        // `JsonError`.
        throw JsonError(error.what());
    }
}

Ref<Asset> Assets::Make(const TypeInfo& type, std::string name) {
    const Ref<Asset> asset = AssetStore::Make(type);
    asset->name = std::move(name);
    return asset;
}

Ref<Asset> Assets::CopyDescribed(const Asset& original) {
    return AssetStore::Copy(original);
}

void Assets::Release(std::string_view path) {
    const std::string wanted = WithoutJsonExtension(path);
    // Takes every kind that was loaded from the path, such as a picture's texture together with
    // its sprite.
    store.ReleaseIf([&](const std::string& each, const AssetStore::Entry&) { return each == wanted; });
}

void Assets::ReleaseAll() {
    store.ReleaseIf([](const std::string&, const AssetStore::Entry&) { return true; });
}

void Assets::UnloadUnused() {
    // What goes may have been the last to link something else.
    while (store.ReleaseIf([](const std::string&, const AssetStore::Entry& entry) { return entry.IsUnused(); })) {
    }
}

int Assets::LoadedCount() {
    // Counts entries, not files: two kinds from one path count twice, and an entry whose thing is
    // already gone counts until it is released.
    return store.Count();
}
