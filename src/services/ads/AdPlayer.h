#pragma once

#include "engine/base/Function.h"
#include "engine/scene/Component.h"

class Button;
class Image;
class Text;
struct AdSubject;

/// The sheet on which an advertisement of the game's own runs. It counts down, closes itself at the end, and can be
/// closed before.
class AdPlayer : public Component {
public:
    struct Length {
        float seconds = 6;
        /// From then on it can be closed.
        float closableAfter = 0;
    };

    static void Describe(Description<AdPlayer>& d);

    /// `onEnd` is told, once the sheet is gone, whether it was watched to its end.
    void Play(const AdSubject& subject, Length length, Function<void(bool isWatched)> onEnd);
    void Close();

    void OnFrame() override;
    void OnDestroy() override;

private:
    void End(bool isWatched);

    Ref<Image> picture, countRing;
    Ref<Text> title, words, count;
    Ref<SceneObject> closeButton;

    Length length;
    float time = 0;
    Function<void(bool)> onEnd;
};
