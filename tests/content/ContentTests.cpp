/*
 * Loads the whole content through the engine's own readers and checks that nothing in it is
 * broken, that the languages cover the same texts, and that described types survive being written
 * and read. Check picks a reader by the file's extension and hands documents on to CheckDocument,
 * which looks at the path and the members. A file that fits no reader must match a short list of
 * exceptions, so a new kind of file fails here until it has been given a place.
 */
#include "engine/assets/Content.h"
#include "engine/assets/TextAsset.h"
#include "engine/audio/Sound.h"
#include "engine/describe/Description.h"
#include "engine/describe/Types.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture.h"
#include "engine/scene/Life.h"
#include "engine/scene/ObjectReader.h"
#include "engine/scene/ProjectSettings.h"
#include "engine/video/Video.h"
#include "support/GameTest.h"

#include <filesystem>
#include <set>

namespace {

/// Drawn, so that pictures are really decoded.
struct AllContent : GameTest {
    AllContent() : GameTest(Drawn(64, 64)) {}

    // Includes inactive objects, since their labels may be shown later. A label without a key is
    // allowed; one with a key must find a text that isn't empty.
    static void CheckLabels(const SceneObject& tree) {
        for (const Ref<LocalizedText>& label : tree.AllInChildren<LocalizedText>(Inactive::Include))
            EXPECT_TRUE(label->Key().empty() || !Texts::Of(label->Key()).empty()) << "no text " << label->Key();
    }

    static void CheckDocument(const std::string& path) {
        const Json json = Content::ReadJson(path);
        // The order decides: scenes are known by their folder, then a "type" marks an asset, and
        // then the members of an object tree mark a prefab. A document with both "type" and
        // "children" is thus loaded as an asset.
        if (path.starts_with("Scenes/")) {
            SceneObject& scene = ObjectReader::ReadScene(json, path);
            CheckLabels(scene);
            // The scene comes as a plain reference that no Ref keeps, so it is released here
            // before the next file is read.
            Life::Release(scene);
        } else if (json.Has("type")) {
            Assets::Load<Asset>(path);
        } else if (json.Has("components") || json.Has("children") || json.Has("use") || json.Has("rect")) {
            CheckLabels(*Assets::Load<SceneObject>(path));
        } else {
            // These have readers, and tests, of their own.
            EXPECT_THAT(path, testing::MatchesRegex("(Backend|Settings|Texts)/.*|(Project|Theme).json|.*/Order.json"));
        }
    }

    static void Check(const std::string& path) {
        // The last extension counts, and its case matters: "Logo.PNG" would match no reader and
        // fail in the last branch.
        const std::string extension = std::filesystem::path(path).extension();
        if (extension == ".json" || extension == ".asset")
            CheckDocument(path);
        else if (extension == ".glb")
            Assets::Load<SceneObject>(path);
        else if (extension == ".png" || extension == ".jpg")
            Assets::Load<Texture>(path);
        else if (extension == ".glsl")
            Assets::Load<Shader>(path);
        else if (extension == ".ogg")
            Assets::Load<Sound>(path);
        else if (extension == ".ogv")
            Assets::Load<Video>(path);
        else
            EXPECT_THAT(extension, testing::AnyOf(".bytes", ".inc", ".md")) << "nothing reads such a file";
    }
};

// A set, so the order of the texts within a table plays no part in the comparison.
std::set<std::string> KeysOf(const std::string& table) {
    std::set<std::string> keys;
    const Json texts = Content::ReadJson(table);
    for (const JsonMember& text : texts.Members())
        keys.insert(text.name);
    return keys;
}

} // namespace

TEST_F(AllContent, LoadsWithoutAFault) {
    for (const std::string& path : Content::List("", Content::Depth::Below)) {
        SCOPED_TRACE(path);
        // An exception is turned into a failure of this one file, named by the trace, and the loop
        // goes on with the rest.
        EXPECT_NO_THROW(Check(path));
    }
    for (const std::string& scene : ProjectSettings::Current().scenes)
        EXPECT_TRUE(Content::Exists("Scenes/" + scene + ".json")) << scene;
}

TEST_F(AllContent, EveryLanguageHasEveryText) {
    // Compares in both directions: a text missing from a language fails, and so does one that
    // English lacks.
    for (const std::string& table : Content::List("Texts"))
        EXPECT_THAT(KeysOf(table), testing::ContainerEq(KeysOf("Texts/en.json"))) << table;
}

TEST_F(AllContent, EveryTypeReadsWhatItWrites) {
    for (const TypeInfo* type : Types::Known().All()) {
        // Types that can't be created by themselves have no object to write.
        if (!type->create)
            continue;
        const std::unique_ptr<Linked> first(type->create()), second(type->create());
        // The type's functions take an untyped address, and dynamic_cast<void*> gives that of the
        // complete object, which can differ from that of its Linked base. The first object's
        // fields are read into the second, and writing that one must give the same text.
        const Json written = type->WriteFields(dynamic_cast<void*>(first.get()));
        Reading reading(type->name);
        type->ReadFields(dynamic_cast<void*>(second.get()), written, reading);
        EXPECT_EQ(type->WriteFields(dynamic_cast<void*>(second.get())).Text(), written.Text()) << type->name;
    }
}
