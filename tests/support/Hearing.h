#pragma once

/// How loud each side of the mix is, as the root of its mean square.
struct Loudness {
    float left = 0, right = 0, peak = 0;

    float Both() const { return left + right; }
};

/// Runs frames and tells what is heard in them. `Audio::Listen` must have been called.
Loudness ListenFor(int frames);
