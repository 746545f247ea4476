#include "services/platform/LocalAds.h"

namespace {

class MissingAd final : public FullScreenAd {
public:
    void Load(bool) override { failedToLoad.Raise({.message = "There are no advertisements"}); }
    bool IsLoaded() const override { return false; }
    void Show() override { failedToShow.Raise({.message = "There are no advertisements"}); }
    std::optional<Response> GetResponse() const override { return std::nullopt; }
};

} // namespace

std::shared_ptr<FullScreenAd> LocalAds::Create(AdFormat, std::string) {
    return std::make_shared<MissingAd>();
}
