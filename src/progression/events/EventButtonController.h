#pragma once

#include "engine/scene/Component.h"

class Image;
class Sprite;
class Text;

/// Shows the league event that is running on the home screen, and tells about it when pressed.
class EventButtonController : public Component {
public:
    struct EventVizualisation {
        std::string Event;
        Ref<Sprite> Icon;
        /// The keys of its name and of what it brings.
        std::string Title, Description;

        static void Describe(::Description<EventVizualisation>& d);
    };

    static void Describe(Description<EventButtonController>& d);

    void OnEnable() override;
    void OnDisable() override;

    void ShowCurrentEventToolTip();

private:
    void SetEvent();
    const EventVizualisation* Current() const;
    Routine CountDown();

    /// Hidden between events.
    Ref<SceneObject> root;
    Ref<Image> icon;
    Ref<Text> title, timeText;
    std::vector<EventVizualisation> events;
    RoutineHandle countdown;
};
