/*
 * Lifts the vertices of a few letters at a time and moves that window through the text. `OnFrame`
 * waits for `loopDelay`, then at intervals of `charDelay` rebuilds the mesh, lifts the letters
 * around `charIndex` and steps it on. The letters are counted once, in `OnStart`, after a rebuild.
 */
#include "core/widgets/WavyText.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Font.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

void WavyText::Describe(Description<WavyText>& d) {
    d.Field("amplitude", &WavyText::amplitude);
    d.Field("wavelength", &WavyText::wavelength);
    d.Field("charDelay", &WavyText::charDelay);
    d.Field("loopDelay", &WavyText::loopDelay);
    d.Field("fontDefault", &WavyText::fontDefault);
    d.Field("fontRU", &WavyText::fontRU);
    d.Field("fontKO", &WavyText::fontKO);
}

void WavyText::OnStart() {
    text = Get<Text>();
    text->Rebuild();
    totalChars = static_cast<int>(text->Letters().size());

    const std::string& language = Texts::Language();
    Log::Info("WavyText: CurrentLanguageCode: " + language);
    // If the chosen font is not set, the label keeps its own.
    if (const Ref<Font>& font = language == "ru" ? fontRU : language == "ko" ? fontKO : fontDefault)
        text->SetFont(font);
}

void WavyText::OnFrame() {
    loopTimer += Time::Delta();
    if (loopTimer < loopDelay || totalChars == 0)
        return;
    charTimer += Time::Delta();
    if (charTimer < charDelay)
        return;
    charTimer = 0;

    // Lifts are added to the vertices, so the last ones must be undone first or the letters would
    // climb with each step.
    text->Rebuild();
    LiftLetters();
    if (++charIndex < totalChars)
        return;
    charIndex = 0;
    // The rebuild lays the letters flat for the pause.
    if (loopDelay > 0) {
        loopTimer = 0;
        text->Rebuild();
    }
}

void WavyText::LiftLetters() {
    const std::span<const Text::Letter> letters = text->Letters();
    const std::span<Vec3> vertices = text->Vertices();
    const int half = wavelength / 2;
    // With a pause the wave ends with the text, and its weights count from its first letter there.
    const bool wraps = loopDelay <= 0;
    const int first = wraps ? charIndex - half : std::max(charIndex - half, 0);
    const int end = wraps ? charIndex + half : std::min(charIndex + half, totalChars);

    for (int place = 0; place < end - first; ++place) {
        // `%` keeps the sign in C++, so place -3 among 10 letters needs the second step to become
        // 7.
        const int index = ((first + place) % totalChars + totalChars) % totalChars;
        // The text may have become shorter since it was counted.
        if (index >= std::ssize(letters) || letters[index].code == U' ')
            continue;
        // A `wavelength` of 7 gives a `half` of 3 and, over six places, the weights 1, 2, 3, 4, 3,
        // 2. Unless the window is cut at the start of the text, the peak is at `charIndex`.
        const int weight = place <= half ? place + 1 : 2 * half - place + 1;
        for (Vec3& vertex : vertices.subspan(letters[index].firstVertex, 4))
            vertex.y += amplitude * static_cast<float>(weight);
    }
}
