#pragma once

#include "core/SingletonBehaviour.h"

class HttpRequest;

/// `NoResponse` also stands for a network error, and for a check that is under way.
enum class BackendResponseType { NoResponse, ResponseSuccess, ResponseFailure };

/// Tells whether the backend answers, and whether the internet does. It watches every reply, and in the menus it asks
/// for one when none has come for a while. Once the backend is back, it raises `Backend::OnLogin` again.
class OnlineChecker : public SingletonBehaviour<OnlineChecker> {
public:
    static void Describe(Description<OnlineChecker>& d);

    static BackendResponseType BackendResponse() { return Instance()->backendResponse; }
    /// The last reply was a success, apart from calls that were refused.
    static bool IsBackendConnected() { return Instance()->isBackendConnected; }
    /// The last reply came from the backend, if only as a refusal.
    static bool IsBackendAvailable() { return Instance()->isBackendAvailable; }
    /// The last internet probe was answered.
    static bool IsGoogleOnline() { return Instance()->isGoogleOnline; }
    /// The last request that got no answer, and the last that was answered with an error. Either may be null.
    static const HttpRequest* LatestNetworkError() { return Instance()->latestNetworkError.get(); }
    static const HttpRequest* LatestBackendError() { return Instance()->latestBackendError.get(); }

    void CheckBackendConnection();
    void BeginCheckGoogleServerConnection();

    void OnAwake() override;
    void OnStart() override { BeginCheckGoogleServerConnection(); }
    void OnFrame() override;

    /// Seconds without a reply.
    float checkIntervalOnline = 15;
    float checkIntervalOffline = 5;

private:
    void OnResponse(HttpRequest& request);
    void CatchUp();
    Routine ProbeInternet();

    BackendResponseType backendResponse = BackendResponseType::NoResponse;
    bool isBackendConnected = false;
    bool isBackendAvailable = false;
    bool isGoogleOnline = false;
    bool hasMissedReply = false;
    std::shared_ptr<HttpRequest> latestNetworkError, latestBackendError;
    float checkTimer = 0;
    RoutineHandle probe;
};
