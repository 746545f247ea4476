#pragma once

#include "backend/client/HttpRequest.h"

struct HttpAnswer;

/// An `HttpRequest` over the engine's HTTP client. It asks for gzip and unpacks the reply itself.
class PlatformHttpRequest : public HttpRequest {
protected:
    void Request() override;

private:
    void TakeAnswer(HttpAnswer answer);
    Bytes Inflate(const Bytes& packed) const;
    void Fail(std::string_view label, std::string_view reason);
};
