/*
 * Gives std::function a second name, used for callables such as listeners.
 */
#pragma once

#include <functional>

template<class Signature>
using Function = std::function<Signature>;
