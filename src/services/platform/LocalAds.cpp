#include "services/platform/LocalAds.h"

#include "engine/base/Files.h"
#include "engine/documents/Json.h"
#include "engine/program/Program.h"
#include "engine/render/Texture.h"
#include "services/ads/AdPlayer.h"
#include "services/ads/AdSubject.h"
#include "ui/popups/TopLayer.h"

namespace {

class LocalAd final : public FullScreenAd, public std::enable_shared_from_this<LocalAd> {
public:
    LocalAd(AdFormat format, LocalAds::Trial trial) : format(format), trial(trial) {}

    void Load(bool isPersonalized) override {
        Program::Start([self = shared_from_this(), isPersonalized] { return self->Fetch(isPersonalized); });
    }

    void Show() override {
        const Ref<SceneObject> sheet =
            trial.failsToShow || TopLayer::IsOpen() ? nullptr : TopLayer::Instance()->Open("AdPlayer");
        if (!sheet)
            return stepped.Raise(AdStep::FailedToShow, {.message = "The advertisement can't be shown now"});
        const bool isBreak = format != AdFormat::REWARDED;
        const AdPlayer::Length length = isBreak ? AdPlayer::Length{4, 2} : AdPlayer::Length{6, 0};
        sheet->Get<AdPlayer>()->Play(subject, length,
                                     [self = shared_from_this()](bool isWatched) { self->End(isWatched); });
        picture = nullptr;
        stepped.Raise(AdStep::Started, {});
        stepped.Raise(AdStep::Impression, {});
        // Nobody is paid, but each showing counts.
        stepped.Raise(AdStep::Paid, {.currency = "XXX", .precision = "Precise"});
    }

    std::optional<Response> GetResponse() const override { return Response{"LocalAds", subject.picture}; }

private:
    Routine Fetch(bool isPersonalized) {
        subject = AdSubject::Next(isPersonalized);
        picture = Texture::DecodeAhead(subject.picture);
        co_await RealSeconds(trial.loadSeconds);
        co_await Until(picture);
        if (trial.failsToLoad || (format == AdFormat::INTERSTITIAL && !trial.hasPlainBreaks))
            stepped.Raise(AdStep::FailedToLoad, {.message = "There is no advertisement of this kind"});
        else
            stepped.Raise(AdStep::Loaded, {});
    }

    void End(bool isWatched) {
        if (isWatched && format != AdFormat::INTERSTITIAL)
            stepped.Raise(AdStep::EarnedReward, {});
        stepped.Raise(AdStep::Closed, {});
    }

    const AdFormat format;
    const LocalAds::Trial trial;
    AdSubject subject;
    /// Keeps its pixels until it is shown.
    std::function<bool()> picture;
};

LocalAds::Trial ReadTrial(const std::filesystem::path& file) {
    const Json wanted = Json::Parse(Files::ReadText(file).value_or("{}"), file.string()).value_or(Json::Object());
    return {.hasPlainBreaks = wanted.Get<bool>("hasPlainBreaks"),
            .loadSeconds = wanted.Get<double>("loadSeconds"),
            .failsToLoad = wanted.Get<bool>("failsToLoad"),
            .failsToShow = wanted.Get<bool>("failsToShow")};
}

} // namespace

LocalAds::LocalAds(const std::filesystem::path& file) : LocalAds(ReadTrial(file)) {}

RoutineOf<std::vector<AdService::Adapter>> LocalAds::Start() {
    co_return std::vector{Adapter{.name = "LocalAds", .isReady = true, .description = "Pictures of the game itself"}};
}

std::shared_ptr<FullScreenAd> LocalAds::Create(AdFormat format, std::string) {
    return std::make_shared<LocalAd>(format, trial);
}
