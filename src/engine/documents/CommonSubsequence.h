#pragma once

#include <cstddef>
#include <functional>
#include <vector>

/// One element that two sequences have in common, by its index in each.
struct CommonElement {
    size_t left = 0;
    size_t right = 0;
};

/// A longest common subsequence of two sequences that are known by their sizes and a comparison. Of sequences that
/// differ in more than a thousand places only the common head and tail are found, which bounds time and memory.
std::vector<CommonElement> CommonSubsequence(size_t leftSize, size_t rightSize,
                                             const std::function<bool(size_t left, size_t right)>& equal);
