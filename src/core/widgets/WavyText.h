#pragma once

#include "engine/scene/Component.h"

class Font;
class Text;

/// Runs a wave through the letters of the label beside it, and picks the label's font by the language.
class WavyText : public Component {
public:
    /// The lift for each step from the wave's edge towards its middle.
    float amplitude = 5;
    /// In characters.
    int wavelength = 7;
    /// Seconds from one character to the next.
    float charDelay = 0;
    /// Seconds before each pass; with none the wave runs round the text without end.
    float loopDelay = 2;
    Ref<Font> fontDefault;
    Ref<Font> fontRU;
    Ref<Font> fontKO;

    static void Describe(Description<WavyText>& d);

    void OnStart() override;
    void OnFrame() override;

private:
    void LiftLetters();

    Ref<Text> text;
    int charIndex = 0;
    int totalChars = 0;
    float loopTimer = 0;
    float charTimer = 0;
};
