#pragma once

#include "engine/base/Bytes.h"
#include "engine/documents/Json.h"
#include "engine/transport/Headers.h"

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>

class HttpRequest;
using HttpCallback = std::function<void(HttpRequest&)>;

enum class HttpRequestState { INIT, STARTED, SUCCESS, ERROR };

/// One call to the backend and the outcome of its latest attempt. A resend starts the same object again, and the
/// callback runs after every attempt: `IsResendPending` tells a passing failure from the final one.
class HttpRequest : public std::enable_shared_from_this<HttpRequest> {
public:
    bool UseDecompress = true;
    HttpRequestState State = HttpRequestState::INIT;
    /// Why the last attempt that failed in transport did so.
    std::string ErrorMessage;
    int RetryCount = 0;
    /// This attempt failed, but another one follows.
    bool IsResendPending = false;
    /// The player has done their part for it, by watching an advertisement: it is sent until an answer comes.
    bool IsEarned = false;
    std::string Uri;
    /// With a body the call is a POST, without one a GET.
    std::optional<Bytes> RequestBody;
    Headers RequestHeaders;
    std::string PostContentType = "application/json";
    HttpCallback Callback;
    Headers ResponseHeaders;
    /// 0 when no reply arrived.
    int ResponseCode = 0;
    bool IsNetworkError = false;

    virtual ~HttpRequest() = default;

    void StartRequest();

    const std::string& Url() const { return Uri; }
    /// Path and query.
    std::string Path() const;
    std::string Method() const { return RequestBody ? "POST" : "GET"; }
    bool IsRequesting() const { return State == HttpRequestState::STARTED; }
    bool IsSuccess() const { return State == HttpRequestState::SUCCESS; }
    bool IsError() const { return State == HttpRequestState::ERROR; }
    int64_t ResponseTimeMs() const;
    double ResponseTimeSeconds() const;

    /// The body of the last reply, inflated.
    const std::optional<Bytes>& ResponseBytes() const { return responseBytes; }
    /// The same as text; empty when there is none.
    std::string_view Response() const;
    std::string ResponseContentType() const;
    /// The body as JSON of that kind; null, and logged, when it isn't.
    const Json* ResponseJsonToken() const;
    const Json* ResponseJsonObject() const;
    const Json* ResponseJsonArray() const;

protected:
    /// Carries out one attempt and ends it with `OnComplete`, once.
    virtual void Request() = 0;
    void OnComplete();
    void SetResponseBytes(Bytes bytes);

private:
    using Clock = std::chrono::steady_clock;

    const Json* ResponseJsonOfKind(Json::Kind kind, std::string_view kindName) const;
    void Report();

    Clock::time_point startedAt;
    std::optional<Clock::time_point> completedAt = Clock::time_point();
    std::optional<Bytes> responseBytes;
    mutable std::optional<Json> responseJson;
    mutable bool isResponseParsed = false;
};
