#include "services/platform/LocalBillboards.h"

#include "engine/assets/Assets.h"
#include "engine/render/Texture.h"

namespace {

constexpr const char* pictureNames[] = {"Rocket", "Racer", "Canyon", "Polar", "Snail", "Donut", "Chick", "Planet"};

} // namespace

void LocalBillboards::SendGameplayStart() {
    Note("gameplay", "start");
    pictures.clear();
    for (const char* name : pictureNames)
        pictures.push_back(Assets::Load<Texture>(fmt::format("Textures/Billboards/{}.jpg", name)));
}

void LocalBillboards::SendGameplayEnd() {
    Note("gameplay", "end");
    pictures.clear();
    next.clear();
}

void LocalBillboards::RequestAds(const std::string& adUnit) {
    Note("request", adUnit);
    if (pictures.empty())
        return;
    // Two apart, so that a track's boards differ from each other, and each from its own last picture.
    std::size_t& picture = next.try_emplace(adUnit, 2 * next.size()).first->second;
    received.Raise(adUnit, pictures[picture++ % pictures.size()]);
}
