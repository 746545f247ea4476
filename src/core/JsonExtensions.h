#pragma once

#include "engine/base/Log.h"
#include "engine/describe/Description.h"

/// The game's way to JSON: parsing that logs instead of throwing, typed members with a default, copies and deltas.
/// A token that is missing is a null pointer. (A field that travels as JSON in a text is marked `Mark::AsJsonText`.)
class JsonExtensions {
public:
    /// `otherwise` for a missing token or member, the zero value for a null one. The wrong kind throws.
    template<class T>
    static T GetValue(const Json* token, std::string_view key, T otherwise = {}) {
        const Json* member = token ? JObject(token)->Find(key) : nullptr;
        return member ? Read<T>(*member) : otherwise;
    }
    template<class T>
    static T GetValue(const Json& token, std::string_view key, T otherwise = {}) {
        return GetValue<T>(&token, key, std::move(otherwise));
    }

    static bool ContainsKey(const Json* object, std::string_view key);
    static std::vector<std::string> Keys(const Json& object);
    static std::vector<Json> Values(const Json& object);
    static void Clear(Json& object);
    /// Copies the members of `other` into `root`; one that is there already keeps its place.
    static void Insert(Json& root, const Json* other);

    /// The token itself; throws when it is there but of another kind.
    static const Json* JObject(const Json* token);
    static const Json* JArray(const Json* token);

    /// Of anything that can be a described field; "null" for an empty optional or pointer.
    template<class T>
    static std::string GetJsonString(const T& value, Json::Layout layout = Json::Layout::Compact) {
        return Write(value).Text(layout);
    }
    template<class T>
    static Json GetJson(const T& value) {
        return Write(value);
    }

    /// Nothing, and one line in the log, unless the text is a JSON object.
    static std::optional<Json> ParseJson(std::string_view text);
    /// Nothing when the text is "null"; nothing and one line in the log when it is no `T`.
    template<class T>
    static std::optional<T> ParseJson(std::string_view text) {
        try {
            const Json json = Json::ParseOrThrow(text);
            return json.IsNull() ? std::nullopt : std::optional<T>(Read<T>(json));
        } catch (const JsonError& error) {
            LogParseFailure(error);
            return std::nullopt;
        }
    }

    /// A copy of just what travels as JSON.
    template<class T>
    static T Clone(const T& item) {
        return Read<T>(Write(item));
    }

    /// The delta that turns `object` into `other`; nothing when they are equal.
    static std::optional<Json> Diff(const Json& object, const Json& other);
    /// The delta from an empty object.
    static std::optional<Json> GetDiff(const Json& object);
    /// Throws a `JsonError` when the delta doesn't fit.
    static Json Patch(const Json& object, const std::optional<Json>& delta);
    static Json GetPatch(const std::optional<Json>& delta);

private:
    static void LogParseFailure(const JsonError& error);
};
