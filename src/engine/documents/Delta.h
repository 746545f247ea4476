#pragma once

#include "engine/documents/Json.h"

// The differences between two documents, as the members of a room send them to each other:
//
//     [new]  added      [old, new]  changed      [old, 0, 0]  removed      [patch, 0, 2]  a long text changed
//     {"name": delta}                                  an object whose members changed
//     {"_t": "a", "3": [new], "_5": [old, 0, 0]}       a list: added by the new index, removed by the old one

/// The delta that turns `from` into `to`; null when they are equal.
Json Diff(const Json& from, const Json& to);

/// `from` with the delta applied; a null delta changes nothing. Also understands the moves within lists that peers
/// may send. Throws a `JsonError` when the delta is malformed or doesn't fit.
Json Patch(Json from, const Json& delta);
