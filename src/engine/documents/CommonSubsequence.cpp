#include "engine/documents/CommonSubsequence.h"

#include <algorithm>

namespace {

constexpr int mostEdits = 1000;

/// Myers' greedy search. After d edits, the diagonals k = x - y in reach are -d, -d + 2 ... d.
class EditSearch {
public:
    EditSearch(int width, int height, std::function<bool(int, int)> equal)
        : width(width), height(height), equal(std::move(equal)) {}

    std::vector<CommonElement> Run() {
        for (int edits = 0; edits <= mostEdits; ++edits) {
            furthest.emplace_back();
            for (int diagonal = -edits; diagonal <= edits; diagonal += 2) {
                int x = EntryOf(edits, diagonal);
                while (x < width && x - diagonal < height && equal(x, x - diagonal))
                    ++x;
                furthest.back().push_back(x);
                if (x >= width && x - diagonal >= height)
                    return Retrace(edits, diagonal);
            }
        }
        return {};
    }

private:
    int Furthest(int edits, int diagonal) const { return furthest[edits][(diagonal + edits) / 2]; }

    bool EndsWithInsertion(int edits, int diagonal) const {
        if (diagonal == -edits)
            return true;
        return diagonal != edits && Furthest(edits - 1, diagonal - 1) < Furthest(edits - 1, diagonal + 1);
    }

    int EntryOf(int edits, int diagonal) const {
        if (edits == 0)
            return 0;
        if (EndsWithInsertion(edits, diagonal))
            return Furthest(edits - 1, diagonal + 1);
        return Furthest(edits - 1, diagonal - 1) + 1;
    }

    std::vector<CommonElement> Retrace(int edits, int diagonal) const {
        std::vector<CommonElement> common;
        for (; edits >= 0; --edits) {
            for (int x = Furthest(edits, diagonal) - 1; x >= EntryOf(edits, diagonal); --x)
                common.push_back({size_t(x), size_t(x - diagonal)});
            diagonal += EndsWithInsertion(edits, diagonal) ? 1 : -1;
        }
        std::ranges::reverse(common);
        return common;
    }

    int width;
    int height;
    std::function<bool(int, int)> equal;
    std::vector<std::vector<int>> furthest;
};

} // namespace

std::vector<CommonElement> CommonSubsequence(size_t leftSize, size_t rightSize,
                                             const std::function<bool(size_t left, size_t right)>& equal) {
    const size_t shorter = std::min(leftSize, rightSize);
    size_t head = 0;
    while (head < shorter && equal(head, head))
        ++head;
    size_t tail = 0;
    while (head + tail < shorter && equal(leftSize - 1 - tail, rightSize - 1 - tail))
        ++tail;

    std::vector<CommonElement> common;
    for (size_t i = 0; i < head; ++i)
        common.push_back({i, i});
    if (head + tail < shorter) {
        EditSearch middle(int(leftSize - head - tail), int(rightSize - head - tail),
                          [&](int x, int y) { return equal(head + x, head + y); });
        for (const CommonElement& element : middle.Run())
            common.push_back({head + element.left, head + element.right});
    }
    for (size_t i = tail; i > 0; --i)
        common.push_back({leftSize - i, rightSize - i});
    return common;
}
