/*
 * Names the fields of a gesture for the engine: its id, text key and icon.
 */
#include "presentation/emotes/EmoteDef.h"

#include "engine/describe/Description.h"
#include "engine/render/Sprite.h"

void EmoteDef::Describe(Description<EmoteDef>& d) {
    d.Field("emoteID", &EmoteDef::emoteID);
    d.Field("emoteText", &EmoteDef::emoteText);
    d.Field("emoteIcon", &EmoteDef::emoteIcon);
}
