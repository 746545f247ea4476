#pragma once

#include "services/platform/BillboardService.h"
#include "services/platform/JsonLines.h"

/// Has no pictures yet, and only notes what it is asked.
class LocalBillboards final : public BillboardService {
public:
    explicit LocalBillboards(std::shared_ptr<JsonLines> lines) : lines(std::move(lines)) {}

    void SetDataProcessingConsent(bool isGiven) override { Note("consent", isGiven); }
    void SetUser(const std::string& userId) override { Note("user", userId); }
    void RequestAds(const std::string& adUnit) override { Note("request", adUnit); }
    void SendGameplayStart() override { Note("gameplay", "start"); }
    void SendGameplayEnd() override { Note("gameplay", "end"); }
    void SetMainCameraName(const std::string& name) override { Note("camera", name); }

private:
    void Note(std::string_view what, Json value) {
        lines->Add("billboards", Json::Object({{std::string(what), value}}));
    }

    std::shared_ptr<JsonLines> lines;
};

/// There is none on this machine.
class LocalAltBillboards final : public AltBillboardService {
public:
    void Start(bool) override {}
    void SetMainCamera(const Ref<Camera>&) override {}
};
