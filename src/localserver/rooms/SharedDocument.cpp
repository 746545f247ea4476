#include "localserver/rooms/SharedDocument.h"

#include "core/JsonExtensions.h"
#include "localserver/store/TextRules.h"

#include <algorithm>

namespace {

constexpr size_t largestDocument = 48 * 1024;
constexpr int deepestDocument = 32;

int DepthOf(const Json& value) {
    int below = 0;
    if (value.IsList())
        for (const Json& item : value.Items())
            below = std::max(below, DepthOf(item));
    if (value.IsObject())
        for (const JsonMember& member : value.Members())
            below = std::max(below, DepthOf(member.value));
    return below + 1;
}

} // namespace

Json SharedDocument::Checked(Json document) {
    if (!document.IsObject() || DepthOf(document) > deepestDocument || document.Text().size() > largestDocument)
        throw JsonError("expected an object of a modest size");
    return document;
}

Json SharedDocument::Patched(const Json& document, const Json& delta) {
    if (!delta.IsObject())
        delta.ThrowExpected("an object");
    return Checked(JsonExtensions::Patch(document, delta));
}

Json SharedDocument::AsDelta(const Json& document) {
    return JsonExtensions::GetDiff(document).value_or(Json::Object());
}

double SharedDocument::NumberIn(const Json& document, std::string_view key, double otherwise) {
    return document[key].IsNumber() ? document[key].AsDouble() : otherwise;
}

std::string SharedDocument::TextIn(const Json& document, std::string_view key) {
    return document[key].IsText() ? document[key].AsText() : "";
}

bool SharedDocument::IsSet(const Json& document, std::string_view key) {
    return document[key] == Json(true);
}

bool SharedDocument::HasProperName(const Json& clientData) {
    const Json* name = clientData["User"].Find("Username");
    return !name || name->IsNull() || (name->IsText() && IsName(name->AsText(), 1, longestPlayerName));
}
