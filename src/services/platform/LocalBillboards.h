#pragma once

#include "services/platform/BillboardService.h"
#include "services/platform/JsonLines.h"

#include <vector>

/// Hangs the game's own pictures on the boards, another one at each request, and notes what it is asked.
class LocalBillboards final : public BillboardService {
public:
    explicit LocalBillboards(std::shared_ptr<JsonLines> lines) : lines(std::move(lines)) {}

    void SetDataProcessingConsent(bool isGiven) override { Note("consent", isGiven); }
    void SetUser(const std::string& userId) override { Note("user", userId); }
    void RequestAds(const std::string& adUnit) override;
    void SendGameplayStart() override;
    void SendGameplayEnd() override;
    void SetMainCameraName(const std::string& name) override { Note("camera", name); }

private:
    void Note(std::string_view what, Json value) {
        lines->Add("billboards", Json::Object({{std::string(what), value}}));
    }

    std::shared_ptr<JsonLines> lines;
    /// For the length of a race, in which nothing should wait for the disk.
    std::vector<Ref<Texture>> pictures;
    /// By ad unit: which picture comes next.
    std::map<std::string, std::size_t> next;
};

/// Has nothing better than the pictures that its boards bring along.
class LocalAltBillboards final : public AltBillboardService {
public:
    void Start(bool) override {}
    void SetMainCamera(const Ref<Camera>&) override {}
};
