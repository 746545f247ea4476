#pragma once

#include "engine/documents/Json.h"

#include <optional>

/// The bodies of the score posts that haven't reached the server, oldest first. They are kept in the settings.
namespace ScoreQueue {

std::optional<Json> First();
/// Leaves out a time that is no better than one waiting for the same track and kart: the server would ignore it.
void Add(const Json& post);
void Remove(const Json& post);

} // namespace ScoreQueue
