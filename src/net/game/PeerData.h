#pragma once

#include "engine/documents/Json.h"

// Room and client data come from other devices, and are read while their traffic is drained, where nothing may throw.
// These give `otherwise` for a member that is missing, of the wrong kind or out of range.

double NumberOr(const Json& data, std::string_view key, double otherwise);
int IntOr(const Json& data, std::string_view key, int otherwise);

/// The data with a delta applied. Throws a `JsonError` when the delta doesn't fit or leaves no object.
Json PatchObject(const Json& data, const Json& delta);
