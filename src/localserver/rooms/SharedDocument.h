#pragma once

#include "engine/documents/Json.h"

/// Room data and client data: objects that peers change by deltas, and that every newcomer must be able to take in.
namespace SharedDocument {

/// Throws a `JsonError` unless it is an object of a modest size and depth.
Json Checked(Json document);
/// The same, and when the delta doesn't fit.
Json Patched(const Json& document, const Json& delta);
/// The delta that makes it from an empty object.
Json AsDelta(const Json& document);

/// A member that a peer may have left out or filled with anything.
double NumberIn(const Json& document, std::string_view key, double otherwise = 0);
std::string TextIn(const Json& document, std::string_view key);
bool IsSet(const Json& document, std::string_view key);
/// The name that a member shows is left out, or could be a player's.
bool HasProperName(const Json& clientData);

} // namespace SharedDocument
