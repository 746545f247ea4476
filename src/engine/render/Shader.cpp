/*
 * Turns a shader file into GLSL code, a draw state, a list of properties and a list of the words
 * that its conditions test, and compiles variants of it on demand. `Import` reads the file with
 * its includes first and looks up the flags last, because a flag is a word's position in a list
 * that is complete only then. `Program` puts a `#define` for each wanted word before the code and
 * keeps the result under its flags.
 */
#include "engine/render/Shader.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/render/ShaderProgram.h"

#include <algorithm>
#include <cctype>

namespace {

constexpr std::string_view folder = "Shaders/";
constexpr std::string_view extension = ".glsl";
constexpr int deepestInclude = 8;

/// Names and numbers, without the signs between them and without a comment.
std::vector<std::string> WordsOf(std::string_view line) {
    // Any other sign closes the current word, so "property vec4 _Color = (1, 0.5, 1, 1);" gives
    // property, vec4, _Color, 1, 0.5, 1 and 1. The empty word that may be left at the end is
    // removed.
    std::vector<std::string> words(1);
    for (const char letter : line.substr(0, line.find("//"))) {
        if (std::isalnum(static_cast<unsigned char>(letter)) || letter == '_' || letter == '.' || letter == '-')
            words.back() += letter;
        else if (!words.back().empty())
            words.emplace_back();
    }
    std::erase(words, "");
    return words;
}

[[noreturn]] void ThrowUnknown(std::string_view line) {
    throw std::runtime_error(fmt::format("the line \"{}\" isn't understood", line));
}

Shader::Property::Kind KindNamed(std::string_view type, std::string_view line) {
    using enum Shader::Property::Kind;
    for (const auto& [name, kind] :
         {std::pair{"float", Float}, {"vec4", Vector}, {"mat4", Matrix}, {"sampler2D", Texture}})
        if (type == name)
            return kind;
    ThrowUnknown(line);
}

} // namespace

// Both stand here and not in the header, where `ShaderProgram` is only declared: the map's
// `unique_ptr` needs the whole type to delete it.
Shader::Shader() = default;
Shader::~Shader() = default;

Ref<Shader> Shader::Import(const std::string& path) {
    const std::string file = Content::Complete(path, {extension});
    Ref<Shader> shader = MakeLinked<Shader>();
    shader->ReadFile(file, 0);
    shader->LookUpFlags();

    // "Shaders/Sky/Day.glsl" becomes "Sky/Day", the form that `Find` takes.
    std::string_view name = file;
    if (name.starts_with(folder))
        name.remove_prefix(folder.size());
    shader->fullName = name.substr(0, name.rfind(extension));
    return shader;
}

Ref<Shader> Shader::Find(std::string_view fullName) {
    const std::string file = fmt::format("{}{}{}", folder, fullName, extension);
    return Content::Exists(file) ? Assets::Load<Shader>(file) : nullptr;
}

int Shader::IndexOf(std::string_view propertyName) const {
    const auto found = std::ranges::find(properties, propertyName, &Property::name);
    return found == properties.end() ? -1 : static_cast<int>(found - properties.begin());
}

Shader::Flags Shader::FlagOf(std::string_view word) const {
    const auto found = std::ranges::find(testedWords, word);
    // The third word gets 1 << 2 = 4. An unknown word gives 0, which changes nothing when it is
    // joined to other flags.
    return found == testedWords.end() ? 0 : Flags{1} << (found - testedWords.begin());
}

ShaderProgram* Shader::Program(Flags flags) {
    // The entry is made before compiling. If that fails it stays empty, so later calls return null
    // without another try or another line in the log.
    const auto [entry, isNew] = programs.try_emplace(flags);
    if (isNew) {
        std::string defines;
        for (const std::string& word : testedWords)
            if (flags & FlagOf(word))
                defines += fmt::format("#define {}\n", word);
        try {
            entry->second = std::make_unique<ShaderProgram>(defines + code, properties);
        } catch (const std::runtime_error& error) {
            Log::Error(fmt::format("The shader {} can't be compiled: {}", fullName, error.what()));
        }
    }
    return entry->second.get();
}

void Shader::ReadFile(const std::string& filePath, int depth) {
    // The file itself has depth 0 and includes may go down to 8. Without a limit, a file that
    // includes itself would never end.
    if (depth > deepestInclude)
        throw std::runtime_error(filePath + " includes itself");
    const Bytes text = Content::ReadBytes(filePath);
    for (const std::string_view untrimmed : Split(AsText(text), '\n')) {
        const std::string_view line = Trim(untrimmed);
        if (line.starts_with("#include")) {
            // Splitting at the quotes gives the directive, the name and the rest of the line;
            // fewer pieces mean that a quote is missing.
            const std::vector<std::string_view> pieces = Split(line, '"');
            if (pieces.size() < 3)
                ThrowUnknown(line);
            ReadFile(fmt::format("{}{}", folder, pieces[1]), depth + 1);
        } else if (line.starts_with("#pragma")) {
            ReadPragma(line);
        } else if (line.starts_with("property ")) {
            ReadProperty(line);
        } else {
            // The first test also catches `#ifdef` and `#ifndef`. The line still goes into the
            // code, for the GLSL compiler to evaluate.
            if (line.starts_with("#if") || line.starts_with("#elif"))
                NoteTestedWords(line);
            code.append(line).push_back('\n');
        }
    }
}

void Shader::ReadPragma(std::string_view line) {
    const std::vector<std::string> words = WordsOf(line);
    if (words.size() != 3)
        ThrowUnknown(line);
    const std::string &setting = words[1], &value = words[2];
    if (setting == "blend")
        state.UseBlend(Read<Blend>(value));
    else if (setting == "cull")
        state.cull = Read<Cull>(value);
    else if (setting == "depthWrite")
        state.depthWrite = Json::ParseOrThrow(value).AsBool();
    else if (setting == "depthTest")
        state.depthTest = Json::ParseOrThrow(value).AsBool();
    else if (setting == "queue")
        state.queue = Json::ParseOrThrow(value).As<int>();
    else
        ThrowUnknown(line);
}

void Shader::ReadProperty(std::string_view line) {
    constexpr std::size_t firstNumber = 3;
    const std::vector<std::string> words = WordsOf(line);
    if (words.size() < firstNumber || words.size() > firstNumber + 4)
        ThrowUnknown(line);
    // Numbers that aren't given stay 0: "property float _Size = 2;" starts as (2, 0, 0, 0).
    std::array<float, 4> numbers{};
    for (std::size_t i = firstNumber; i < words.size(); ++i)
        numbers[i - firstNumber] = Json::ParseOrThrow(words[i]).As<float>();
    properties.push_back({words[2], KindNamed(words[1], line), std::bit_cast<Vec4>(numbers)});
    // The uniform is declared where the property line stood, so that line has to come before the
    // code that uses it.
    code += fmt::format("uniform {} {};\n", words[1], words[2]);
}

void Shader::NoteTestedWords(std::string_view line) {
    const std::vector<std::string> words = WordsOf(line);
    // Skips the directive itself. "#if defined(SKINNED) && defined(NORMALS)" leaves SKINNED and
    // NORMALS. VERTEX is no flag, since `ShaderProgram` defines it for one of its two stages.
    for (const std::string& word : std::span(words).subspan(1)) {
        if (word == "defined" || word == "VERTEX" || FlagOf(word) != 0)
            continue;
        // `Flags` has 32 bits; a 33rd word would have none, and shifting that far is undefined.
        if (testedWords.size() == std::numeric_limits<Flags>::digits)
            throw std::runtime_error("it tests too many words");
        testedWords.push_back(word);
    }
}

// Must follow the reading of the whole file, as a word may be tested long after its property is
// declared. For "_Color" the word is "HAS_Color"; if nothing tests it, the flag is 0.
void Shader::LookUpFlags() {
    for (Property& property : properties)
        property.flag = FlagOf("HAS" + property.name);
    engineFlags = {.skinned = FlagOf("SKINNED"),
                   .fourBones = FlagOf("FOUR_BONES"),
                   .oneBone = FlagOf("ONE_BONE"),
                   .normals = FlagOf("NORMALS"),
                   .blended = FlagOf("BLENDED"),
                   .additive = FlagOf("ADDITIVE"),
                   .sparse = FlagOf("SPARSE")};
    mainTextureIndex = IndexOf("_MainTex");
    lightMapIndex = IndexOf("_LightMap");
}
