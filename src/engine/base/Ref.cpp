#include "engine/base/Ref.h"

#include <fmt/format.h>

#include <stdexcept>

/// Where the linker has put the program.
extern "C" const char __executable_start;

void Anchor::Drop(std::uint64_t amount) {
    // Read first: after the count has gone down, another thread may be the one that deletes this anchor.
    const bool mayEndTarget = ownsTarget && amount == oneHandle;
    const std::uint64_t left = counts.fetch_sub(amount, std::memory_order_acq_rel) - amount;
    if (left == 0) {
        delete this;
    } else if (mayEndTarget && left % oneWatcher == 0) {
        ownsTarget = false;
        delete std::exchange(target, nullptr);
    }
}

Linked::Linked() : anchor(new Anchor) {
    anchor->target = this;
}

Linked::~Linked() {
    CutHandles();
    anchor->DropWatcher();
}

void ThrowEmptyRef(const char* function) {
    // It ends with "T = Kart]".
    constexpr std::string_view lead = "T = ";
    std::string_view type = function;
    if (const std::size_t at = type.rfind(lead); at != std::string_view::npos)
        type = type.substr(at + lead.size(), type.size() - at - lead.size() - 1);
    // For `llvm-symbolizer-19 -e build/vantor ADDRESS`.
    const std::ptrdiff_t address = static_cast<const char*>(__builtin_return_address(0)) - &__executable_start - 1;
    const std::string place = placeOfEmptyRef ? placeOfEmptyRef() : fmt::format("{:#x}", address);
    throw std::logic_error(fmt::format("a call through an empty link to {} at {}", type, place));
}

Watcher::Watcher(const Linked* target) : anchor(target ? &target->GetAnchor() : nullptr) {
    if (anchor)
        anchor->AddWatcher();
}

Watcher::Watcher(const Watcher& other) : anchor(other.anchor) {
    if (anchor)
        anchor->AddWatcher();
}

Watcher& Watcher::operator=(Watcher other) noexcept {
    std::swap(anchor, other.anchor);
    return *this;
}

Watcher::~Watcher() {
    if (anchor)
        anchor->DropWatcher();
}
