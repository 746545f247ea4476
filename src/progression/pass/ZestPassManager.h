#pragma once

#include "core/SingletonBehaviour.h"

class User;

/// The season pass. It knows who owns one, but no season yet: it has nothing to fetch, and is ready as soon as asked.
class ZestPassManager : public SingletonBehaviour<ZestPassManager> {
public:
    static bool IsZestPassActive();
    static bool IsZestPassActive(const User& user);

    /// After the login.
    void Init() { isInitialized = true; }
    bool IsInitialized() const { return isInitialized; }

private:
    bool isInitialized = false;
};
