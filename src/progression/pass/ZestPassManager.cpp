#include "progression/pass/ZestPassManager.h"

#include "backend/player/User.h"

bool ZestPassManager::IsZestPassActive() {
    return IsZestPassActive(*User::Me());
}

bool ZestPassManager::IsZestPassActive(const User& user) {
    return user.ZestPassActive;
}
