#!/usr/bin/python3
"""Makes the cheer of the grandstands for who finishes among the first three."""

import numpy as np

from synth import coloured, count, decay, dice, edged, filtered, glide, hump, levelled, mixed, noise, room, save, saw, sine


def voice():
    """One "yeah": the pitch jumps up and sinks, while the mouth opens."""
    seconds = dice.uniform(0.9, 1.7)
    pitch = dice.choice((190, 260, 340, 430)) * dice.uniform(0.9, 1.12)
    tone = saw(glide(seconds, pitch * 0.8, pitch * 1.25, pitch * 1.15, pitch * 0.85) *
               (1 + 0.012 * sine(dice.uniform(4.5, 6.5), seconds)), seconds)
    closed = coloured(tone, lambda f: hump(f, 420, 0.5) + 0.7 * hump(f, 2300, 0.35))
    opened = coloured(tone, lambda f: hump(f, 800, 0.5) + 0.6 * hump(f, 1350, 0.35) + 0.2 * hump(f, 2700, 0.4))
    mouth = np.clip(np.linspace(0, 3, len(tone)), 0, 1)
    return edged(levelled(closed * (1 - mouth) + opened * mouth, dice.uniform(0.3, 1)), 0.06, seconds * 0.6)


def clap():
    return dice.uniform(0.3, 1) * filtered(noise(0.06), "bandpass", (900, 3200)) * decay(0.06, dice.uniform(0.006, 0.014))


def whistle(pitch):
    return edged(sine(glide(0.5, pitch * 0.8, pitch * 1.2, pitch), 0.5), 0.03, 0.2)


def cheer(seconds=3.0):
    roar = coloured(noise(seconds), lambda f: hump(f, 900, 0.9) + 0.3 * hump(f, 2600, 0.6))
    swell = np.interp(np.arange(count(seconds)) / count(seconds), (0, 0.12, 0.45, 1), (0, 1, 0.7, 0))
    voices = [(dice.exponential(0.22), 0.25 * voice()) for _ in range(45)]
    claps = [(dice.uniform(0.15, seconds - 0.3), 0.35 * clap()) for _ in range(170)]
    return room(edged(mixed(0.3 * levelled(roar, 1) * swell, *voices, *claps, (0.5, 0.1 * whistle(2500)),
                            (0.95, 0.08 * whistle(2150)))[:count(seconds)], release=1.2), 0.4, 0.2)[:count(seconds)]


if __name__ == "__main__":
    save("Sounds/Cheer.ogg", levelled(cheer(), 0.4), quality=5)
