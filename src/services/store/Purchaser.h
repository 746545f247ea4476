#pragma once

#include "core/SingletonBehaviour.h"

/// Buys things for real money. It has no store to connect to yet, so nobody has to wait for one.
class Purchaser : public SingletonBehaviour<Purchaser> {
public:
    bool HasAttemptedInitialization() const { return true; }
};
