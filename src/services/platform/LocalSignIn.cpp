#include "services/platform/LocalSignIn.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/documents/Json.h"

LocalSignIn::LocalSignIn(const std::filesystem::path& file) {
    const std::optional<std::string> text = Files::ReadText(file);
    if (!text)
        return;
    try {
        const Json account = Json::ParseOrThrow(*text);
        id = account.Get<std::string>("id");
        secondsToAnswer = account.Get<double>("seconds");
        isAvailable = true;
    } catch (const JsonError& error) {
        Log::Error(fmt::format("{}: {}", file.string(), error.what()));
    }
}

RoutineOf<SignInService::Answer> LocalSignIn::Authenticate() {
    co_await RealSeconds(secondsToAnswer);
    if (!isAvailable)
        co_return Answer{false, "this platform has no sign-in"};
    isAuthenticated = !id.empty();
    co_return Answer{isAuthenticated, isAuthenticated ? "" : "the platform refused"};
}
