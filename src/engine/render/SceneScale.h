#pragma once

#include <vector>

/// The share of a window's pixels that the cameras draw, so that a large screen doesn't cost the frame rate; the
/// interface over them always has all. It goes by the time that frames take, and by nothing that is known of the card.
class SceneScale {
public:
    /// Another scene, or another size of the window: what was too slow may do now.
    void BeginAnew(int windowHeight);
    void Note(double frameSeconds, int wantedFrameRate);
    float Current() const { return current; }

private:
    void Judge(double median, double bearable);

    float current = 1;
    float least = 1;
    std::vector<double> frames;
    /// What a frame took with all pixels, if that was too long.
    double medianOfAll = 0;
    /// Drawing less didn't help.
    bool isInVain = false;
};
