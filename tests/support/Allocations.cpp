#include "support/Allocations.h"

#include <cstdlib>
#include <new>

namespace {

thread_local int allocations = 0;

} // namespace

int AllocationsDuring(const Function<void()>& work) {
    const int before = allocations;
    work();
    return allocations - before;
}

// The address checks bring operators of their own, which must stay: under them nothing is counted.
#ifndef VANTOR_SANITIZE

void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size == 0 ? 1 : size))
        return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept {
    std::free(memory);
}

void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}

#endif
