#pragma once

#include "backend/client/HttpRequest.h"
#include "core/SingletonBehaviour.h"

/// Makes the requests of the backend client.
class HttpHelper : public SingletonBehaviour<HttpHelper> {
public:
    /// Seconds for one attempt, from the connection to the last byte.
    static constexpr int timeout = 10;

    static std::shared_ptr<HttpRequest> RequestFactory();
    /// The request is not started.
    static std::shared_ptr<HttpRequest> CreateWebRequest(std::string uri, HttpCallback callback,
                                                         std::optional<Bytes> body = {}, Headers headers = {},
                                                         std::string postContentType = "application/json");
};
