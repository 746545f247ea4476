#pragma once

#include "engine/base/Function.h"

/// How often `work` asks for memory with `new` on this thread.
int AllocationsDuring(const Function<void()>& work);
