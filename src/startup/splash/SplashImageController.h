#pragma once

#include "engine/scene/Component.h"

#include <string>

class Sprite;

/// Gives the image on its object the art of the special event that is running.
class SplashImageController : public Component {
public:
    struct SplashImage {
        /// Empty for the time without an event.
        std::string EventName;
        Ref<Sprite> Image;

        static void Describe(Description<SplashImage>& d);
    };

    static void Describe(Description<SplashImageController>& d);
    void OnStart() override;

    std::vector<SplashImage> images;

private:
    static std::string EventToShow();
};
