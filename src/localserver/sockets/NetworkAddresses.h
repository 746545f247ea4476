#pragma once

#include <string>
#include <vector>

/// The IPv4 addresses by which other machines can reach this one.
std::vector<std::string> NetworkAddresses();
