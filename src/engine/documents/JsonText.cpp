// A `Json` as text, both ways. This is the only file that knows the JSON library.

#include "engine/base/Log.h"
#include "engine/documents/Json.h"

#include <nlohmann/json.hpp>
#include <unicode/utf8.h>

#include <unordered_map>

namespace {

// U8_NEXT moves `next` past one character and gives a negative code for bytes that form none;
// those become one U+FFFD. "a", 0xFF, "b" turns from three bytes into five, so the reserved size
// is only a first guess.
std::string WithoutBrokenUtf8(std::string_view text) {
    std::string whole;
    whole.reserve(text.size());
    for (std::size_t next = 0; next < text.size();) {
        const std::size_t begin = next;
        UChar32 code = 0;
        U8_NEXT(text.data(), next, text.size(), code);
        whole += code < 0 ? "\uFFFD" : text.substr(begin, next - begin);
    }
    return whole;
}

// Appends to `text` while going down the value recursively; `depth` counts the lists and objects
// that are open at the moment.
class JsonWriter {
public:
    std::string text;

    explicit JsonWriter(Json::Layout layout) : indented(layout == Json::Layout::Indented) {}

    void Write(const Json& json) {
        switch (json.GetKind()) {
        case Json::Kind::Null:
            text += "null";
            break;
        case Json::Kind::Bool:
            text += json.AsBool() ? "true" : "false";
            break;
        case Json::Kind::Whole:
            text += std::to_string(json.AsWhole());
            break;
        case Json::Kind::Fraction:
            WriteFraction(json.AsDouble());
            break;
        case Json::Kind::Text:
            WriteText(json.AsText());
            break;
        case Json::Kind::List:
            WriteAll(json.Items(), '[', ']');
            break;
        case Json::Kind::Object:
            WriteAll(json.Members(), '{', '}');
            break;
        }
    }

private:
    // WriteAll calls Write for list items and object members alike, and the overload tells them
    // apart.
    void Write(const JsonMember& member) {
        WriteText(member.name);
        text += indented ? ": " : ":";
        Write(member.value);
    }

    template<class Parts>
    void WriteAll(const Parts& parts, char opening, char closing) {
        text += opening;
        ++depth;
        for (const auto& part : parts) {
            // The first part is known by its address, so the parts must be visited by reference
            // and not as copies.
            if (&part != &parts.front())
                text += ',';
            BreakLine();
            Write(part);
        }
        --depth;
        // The depth is already lowered, so the closing sign stands under the line that opened it.
        // Indented, [1] takes three lines, but an empty list stays "[]".
        if (!parts.empty())
            BreakLine();
        text += closing;
    }

    void BreakLine() {
        if (indented)
            text.append("\n").append(depth * 2, ' ');
    }

    void WriteFraction(double number) {
        // JSON has no sign for infinity or NaN.
        const std::string digits = std::isfinite(number) ? fmt::format("{}", number) : "null";
        text += digits;
        // A fraction of digits alone, such as "2", becomes "2.0"; otherwise it would be read back
        // as a whole number and no longer be equal. "1e+30" and "null" contain other letters and
        // stay as they are.
        if (digits.find_first_not_of("-0123456789") == std::string::npos)
            text += ".0";
    }

    void WriteText(std::string_view raw) {
        constexpr std::string_view special = "\"\\\b\f\n\r\t";
        // Matches `special` position by position: a line feed is found at 4, where the "n" stands.
        // Both must change together.
        constexpr std::string_view escapes = "\"\\bfnrt";
        text += '"';
        for (const char letter : WithoutBrokenUtf8(raw)) {
            if (const std::size_t which = special.find(letter); which != std::string_view::npos)
                text += {'\\', escapes[which]};
            else if (static_cast<unsigned char>(letter) < ' ')
                text += fmt::format("\\u{:04x}", static_cast<int>(letter));
            else
                text += letter;
        }
        text += '"';
    }

    bool indented;
    std::size_t depth = 0;
};

} // namespace

/// Builds a document from what the parser tells, one value after the other.
class JsonBuilder final : public nlohmann::json_sax<nlohmann::json> {
public:
    explicit JsonBuilder(Json::Twins twins) : twins(twins) {}

    // Filled when the outermost value is complete; until then everything is in `open`.
    Json result;

    bool null() override { return Put(nullptr); }
    bool boolean(bool truth) override { return Put(truth); }
    bool number_integer(std::int64_t whole) override { return Put(whole); }
    bool number_unsigned(std::uint64_t whole) override {
        // The constructor would cast a number above 2^63 - 1 to a negative one, so it is kept as a
        // double, with the precision that has.
        return Put(std::in_range<std::int64_t>(whole) ? Json(whole) : Json(static_cast<double>(whole)));
    }
    bool number_float(double fraction, const std::string&) override { return Put(fraction); }
    bool string(std::string& text) override { return Put(std::move(text)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(std::size_t) override { return Open(Json::Object()); }
    bool start_array(std::size_t) override { return Open(Json::List()); }
    bool end_object() override { return Close(); }
    bool end_array() override { return Close(); }

    bool key(std::string& name) override {
        if (twins == Json::Twins::Refused && open.back().places.contains(name))
            throw JsonError(fmt::format("{}\"{}\" stands twice", Place(), name));
        // Kept until the value is complete. For a nested object or list that is only at its Close,
        // and meanwhile Place reads the name from here.
        open.back().nextName = std::move(name);
        return true;
    }

    bool parse_error(std::size_t, const std::string&, const nlohmann::json::exception& error) override {
        // Without the library's own number in front, and without its quotation of the text, which may hold secrets.
        std::string_view message = error.what();
        message.remove_prefix(message.find("] ") + 2);
        // Throwing leaves the parser at once, so ParseOrThrow needn't look at what sax_parse
        // returns. A message without "; last read" is taken to its end.
        throw JsonError(std::string(message.substr(0, message.find("; last read"))));
    }

private:
    // Writing, comparing and destroying go down the stack, and documents come from other players, too.
    static constexpr std::size_t deepest = 128;
    // A value takes twenty times the bytes of its shortest text.
    static constexpr std::size_t mostValues = 250'000;

    // An object or list that isn't closed yet. `places` gives a name's index among the members, so
    // that finding twins in a large object needs no search through all of them.
    struct Level {
        Json json;
        std::string nextName{};
        std::unordered_map<std::string, std::size_t> places{};
    };

    /// The members that lead to the innermost open object, each after the name of the object that has it.
    std::string Place() const {
        std::string place;
        // From the outermost level inwards. For {"name": "Hall", "props": {"a": 1, "a": 2}} it
        // gives "Hall: props: " in front of the second "a". A "name" counts only if it was read
        // before the error.
        for (const Level& level : open) {
            if (const Json& name = level.json["name"]; name.IsText())
                place += name.AsText() + ": ";
            if (level.json.IsObject() && &level != &open.back())
                place += level.nextName + ": ";
        }
        return place;
    }

    bool Open(Json json) {
        // 128 levels may be open; the next one throws.
        if (open.size() == deepest)
            throw JsonError(fmt::format("nested deeper than {} levels", deepest));
        open.push_back({std::move(json)});
        return true;
    }

    bool Close() {
        // Taken out before the level is dropped. Put then finds the parent at the back, or no
        // level at all when this was the outermost value.
        Json json = std::move(open.back().json);
        open.pop_back();
        return Put(std::move(json));
    }

    bool Put(Json json) {
        // Lists and objects count as one value each, at their Close, in addition to what they
        // hold. Values that a twin replaces later have counted too.
        if (++values > mostValues)
            throw JsonError(fmt::format("more than {} values", mostValues));
        if (open.empty())
            result = std::move(json);
        else if (open.back().json.IsList())
            open.back().json.Append(std::move(json));
        else
            PutMember(open.back(), std::move(json));
        return true;
    }

    static void PutMember(Level& level, Json json) {
        auto& members = std::get<std::vector<JsonMember>>(level.json.value);
        // Copies the name into the map, so it can be moved into the member afterwards. {"a": 1,
        // "b": 2, "a": 3} gives a = 3 before b = 2: the twin changes the value and keeps the
        // place.
        const auto [place, isNew] = level.places.emplace(level.nextName, members.size());
        if (isNew)
            members.push_back({std::move(level.nextName), std::move(json)});
        else
            members[place->second].value = std::move(json);
    }

    Json::Twins twins;
    // The outermost level first; values and names go to the last.
    std::vector<Level> open;
    std::size_t values = 0;
};

Json Json::ParseOrThrow(std::string_view text, Twins twins) {
    // The library would take it for the end of the text.
    if (text.contains('\0'))
        throw JsonError("a zero byte in the text");
    JsonBuilder builder(twins);
    // Cleaned first, because the library takes broken UTF-8 for a syntax error.
    nlohmann::json::sax_parse(WithoutBrokenUtf8(text), &builder);
    return std::move(builder.result);
}

std::optional<Json> Json::Parse(std::string_view text, std::string_view origin) {
    try {
        return ParseOrThrow(text);
    } catch (const JsonError& error) {
        // Without an origin the line reads like "JSON: nested deeper than 128 levels".
        Log::Error(fmt::format("{}: {}", origin.empty() ? "JSON" : origin, error.what()));
        return {};
    }
}

std::string Json::Text(Layout layout) const {
    JsonWriter writer(layout);
    writer.Write(*this);
    // A member of a local object is copied on return unless it is moved.
    return std::move(writer.text);
}
