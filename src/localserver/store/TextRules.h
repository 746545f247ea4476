#pragma once

#include <string>

/// Refuses a name that isn't one line of this many characters, or that shows nothing.
void RequireName(const std::string& name, int shortest, int longest);
