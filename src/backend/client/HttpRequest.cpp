#include "backend/client/HttpRequest.h"

#include "net/transport/MainThreadDispatcher.h"

void HttpRequest::StartRequest() {
    Log::Info(fmt::format("Starting {} {} (retry: {})", Method(), Url(), RetryCount));
    State = HttpRequestState::STARTED;
    IsResendPending = false;
    startedAt = Clock::now();
    completedAt.reset();
    Request();
}

std::string HttpRequest::Path() const {
    const size_t scheme = Uri.find("://");
    const size_t path = Uri.find('/', scheme == Uri.npos ? 0 : scheme + 3);
    return path == Uri.npos ? "/" : Uri.substr(path);
}

int64_t HttpRequest::ResponseTimeMs() const {
    return std::chrono::floor<std::chrono::milliseconds>(completedAt.value_or(Clock::now()) - startedAt).count();
}

double HttpRequest::ResponseTimeSeconds() const {
    return double(ResponseTimeMs()) / 1000;
}

std::string_view HttpRequest::Response() const {
    return responseBytes ? AsText(*responseBytes) : "";
}

std::string HttpRequest::ResponseContentType() const {
    return ResponseHeaders.Get("Content-Type");
}

const Json* HttpRequest::ResponseJsonToken() const {
    if (!std::exchange(isResponseParsed, true))
        responseJson = Json::Parse(Response(), "The reply to " + Path());
    return responseJson ? &*responseJson : nullptr;
}

const Json* HttpRequest::ResponseJsonObject() const {
    return ResponseJsonOfKind(Json::Kind::Object, "object");
}

const Json* HttpRequest::ResponseJsonArray() const {
    return ResponseJsonOfKind(Json::Kind::List, "list");
}

const Json* HttpRequest::ResponseJsonOfKind(Json::Kind kind, std::string_view kindName) const {
    const Json* json = ResponseJsonToken();
    if (!json || json->GetKind() == kind)
        return json;
    Log::Error(fmt::format("The reply to {} is no JSON {}", Path(), kindName));
    return nullptr;
}

void HttpRequest::SetResponseBytes(Bytes bytes) {
    responseBytes = std::move(bytes);
    responseJson.reset();
    isResponseParsed = false;
}

void HttpRequest::OnComplete() {
    completedAt = Clock::now();
    if (Callback)
        MainThreadDispatcher::RunOnMainThread([self = shared_from_this()] { self->Report(); });
}

void HttpRequest::Report() {
    if (IsSuccess())
        Log::Info(fmt::format("Finished HTTP {}: {} {} {} in {}ms", ResponseCode, Method(), Url(),
                              ResponseContentType(), ResponseTimeMs()));
    else
        Log::Info(fmt::format("Error requesting HTTP: {} {} Content: {} Error: {}", Method(), Url(), Response(),
                              ErrorMessage));
    Callback(*this);
}
