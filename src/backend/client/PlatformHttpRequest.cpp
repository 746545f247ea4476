#include "backend/client/PlatformHttpRequest.h"

#include "backend/client/HttpHelper.h"
#include "engine/transport/Http.h"
#include "net/transport/MainThreadDispatcher.h"
#include "net/transport/NetUtils.h"

void PlatformHttpRequest::Request() {
    HttpCall call{Method(), Url(), RequestHeaders, RequestBody, HttpHelper::timeout};
    if (RequestBody)
        call.headers.Set("Content-Type", PostContentType);
    else
        call.headers.Remove("Content-Type");
    if (UseDecompress)
        call.headers.Set("Accept-Encoding", "gzip");

    Http::Send(std::move(call), [this, keptAlive = shared_from_this()](HttpAnswer answer) {
        TakeAnswer(std::move(answer));
        OnComplete();
    });
}

void PlatformHttpRequest::TakeAnswer(HttpAnswer answer) {
    using enum HttpAnswer::Outcome;
    State = HttpRequestState::ERROR;
    ResponseCode = 0;
    IsNetworkError = answer.outcome == TimedOut || answer.outcome == NoAnswer;
    if (IsNetworkError)
        return Fail(answer.outcome == TimedOut ? "No reply (timeout)" : "No connection", answer.error);

    ResponseHeaders = std::move(answer.headers);
    if (answer.outcome == Broken)
        return Fail("Broken reply", answer.error);
    try {
        const bool isPacked = ResponseHeaders.Get("Content-Encoding") == "gzip";
        SetResponseBytes(isPacked ? Inflate(answer.body) : std::move(answer.body));
    } catch (const std::runtime_error& error) {
        return Fail("Broken reply", error.what());
    }
    ResponseCode = answer.status;
    if (ResponseCode == 200)
        State = HttpRequestState::SUCCESS;
}

Bytes PlatformHttpRequest::Inflate(const Bytes& packed) const {
    Bytes body = NetUtils::DecompressGzip(packed);
    const auto saved = std::ssize(body) - std::ssize(packed);
    MainThreadDispatcher::Log(
        fmt::format("Decompressed gzip response from {}. Compressed {:.2f}% ({} bytes saved of total ({})", Path(),
                    float(saved) / float(body.size()) * 100, saved, body.size()));
    return body;
}

void PlatformHttpRequest::Fail(std::string_view label, std::string_view reason) {
    ErrorMessage = fmt::format("{} - {}: {}", Url(), label, reason);
    MainThreadDispatcher::LogException(ErrorMessage);
}
