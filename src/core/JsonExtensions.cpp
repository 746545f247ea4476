/*
 * Wraps the JSON type for callers that may have no token or no delta. Parsing turns errors into a
 * log line and an empty result, while the kind checks throw. A delta from `Diff` goes back through
 * `Patch`, and `GetDiff` and `GetPatch` do the same with an empty object as the base.
 */
#include "core/JsonExtensions.h"

#include "engine/documents/Delta.h"

bool JsonExtensions::ContainsKey(const Json* object, std::string_view key) {
    return object && object->Has(key);
}

std::vector<std::string> JsonExtensions::Keys(const Json& object) {
    std::vector<std::string> keys;
    for (const JsonMember& member : object.Members())
        keys.push_back(member.name);
    return keys;
}

std::vector<Json> JsonExtensions::Values(const Json& object) {
    std::vector<Json> values;
    for (const JsonMember& member : object.Members())
        values.push_back(member.value);
    return values;
}

void JsonExtensions::Clear(Json& object) {
    // Replaces the whole value, so a token of another kind becomes an empty object as well.
    object = Json::Object();
}

void JsonExtensions::Insert(Json& root, const Json* other) {
    // Inserting an object into itself would change nothing, and would set members while walking
    // over them.
    if (!other || other == &root)
        return;
    for (const JsonMember& member : other->Members())
        root.Set(member.name, member.value);
}

const Json* JsonExtensions::JObject(const Json* token) {
    // A missing token passes through as null, so the caller still has to test for it.
    if (token && !token->IsObject())
        token->ThrowExpected("an object");
    return token;
}

const Json* JsonExtensions::JArray(const Json* token) {
    if (token && !token->IsList())
        token->ThrowExpected("a list");
    return token;
}

std::optional<Json> JsonExtensions::ParseJson(std::string_view text) {
    try {
        Json json = Json::ParseOrThrow(text);
        // Valid JSON of another kind, such as a list, fails here and ends in the same handler as a
        // syntax error.
        JObject(&json);
        return json;
    } catch (const JsonError& error) {
        LogParseFailure(error);
        return std::nullopt;
    }
}

std::optional<Json> JsonExtensions::Diff(const Json& object, const Json& other) {
    Json delta = ::Diff(object, other);
    // A null delta stands for equal values and becomes an empty optional, which `Patch` answers
    // with an unchanged copy.
    return delta.IsNull() ? std::nullopt : std::optional(std::move(delta));
}

std::optional<Json> JsonExtensions::GetDiff(const Json& object) {
    return Diff(Json::Object(), object);
}

Json JsonExtensions::Patch(const Json& object, const std::optional<Json>& delta) {
    return delta ? ::Patch(object, *delta) : object;
}

Json JsonExtensions::GetPatch(const std::optional<Json>& delta) {
    return Patch(Json::Object(), delta);
}

void JsonExtensions::LogParseFailure(const JsonError& error) {
    Log::Error(fmt::format("Could not parse JSON: {}", error.what()));
}
