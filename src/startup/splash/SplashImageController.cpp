/*
 * Chooses the splash art by the id of the special event and sets it once, at the start. The id
 * goes through the settings, so a start without fresh backend data can still show the art of the
 * event known last.
 */
#include "startup/splash/SplashImageController.h"

#include "backend/data/Shared.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "engine/interface/Image.h"
#include "engine/render/Sprite.h"
#include "progression/events/SpecialEventManager.h"

#include <map>

void SplashImageController::SplashImage::Describe(Description<SplashImage>& d) {
    d.Field("EventName", &SplashImage::EventName);
    d.Field("Image", &SplashImage::Image);
}

void SplashImageController::Describe(Description<SplashImageController>& d) {
    d.Field("images", &SplashImageController::images);
}

void SplashImageController::OnStart() {
    std::map<std::string, Ref<Sprite>> byEvent;
    // The first art of a name wins. A repeated one is only logged.
    for (const SplashImage& art : images)
        if (!byEvent.emplace(art.EventName, art.Image).second)
            Log::Error("Splash art with name: " + art.EventName + " already exists.");

    const std::string event = EventToShow();
    // With no art for the event, the image keeps the sprite it has.
    if (const auto found = byEvent.find(event); found != byEvent.end())
        Get<Image>()->SetSprite(found->second);
    else
        Log::Error("Did not find splash image with name: " + event);
}

/// Until the backend has answered, that of the last run.
std::string SplashImageController::EventToShow() {
    constexpr std::string_view cachedKey = "cached_splash_image";
    // Stored first and then read back, so fresh data counts in this run already and is there for
    // the next. Without fresh data the stored id is left alone.
    if (Shared::Instance()->IsSharedUpdated)
        Settings::Set(cachedKey, SpecialEventManager::CurrentSpecialEventId());
    return Settings::Text(cachedKey);
}
