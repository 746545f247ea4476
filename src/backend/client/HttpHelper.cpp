#include "backend/client/HttpHelper.h"

#include "backend/client/PlatformHttpRequest.h"

std::shared_ptr<HttpRequest> HttpHelper::RequestFactory() {
    return std::make_shared<PlatformHttpRequest>();
}

std::shared_ptr<HttpRequest> HttpHelper::CreateWebRequest(std::string uri, HttpCallback callback,
                                                          std::optional<Bytes> body, Headers headers,
                                                          std::string postContentType) {
    const std::shared_ptr<HttpRequest> request = RequestFactory();
    request->Callback = std::move(callback);
    request->Uri = std::move(uri);
    request->RequestBody = std::move(body);
    request->RequestHeaders = std::move(headers);
    request->PostContentType = std::move(postContentType);
    return request;
}
