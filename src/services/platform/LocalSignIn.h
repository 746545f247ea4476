#pragma once

#include "services/platform/SignInService.h"

#include <filesystem>

/// A desktop has no sign-in, unless a file stands in for one: {"id": "ada", "seconds": 2} accepts after that time, and
/// without an id it refuses.
class LocalSignIn final : public SignInService {
public:
    explicit LocalSignIn(const std::filesystem::path& file);

    bool IsAvailable() const override { return isAvailable; }
    bool IsAuthenticated() const override { return isAuthenticated; }
    std::string UserId() const override { return isAuthenticated ? id : ""; }
    RoutineOf<Answer> Authenticate() override;
    void SignOut() override { isAuthenticated = false; }

private:
    bool isAvailable = false;
    bool isAuthenticated = false;
    std::string id;
    double secondsToAnswer = 0;
};
