#!/usr/bin/python3
"""Makes what is heard in a stretch of a track: seamless loops under content/Sounds/Places."""

import numpy as np

from effects import wander
from synth import (RATE, bell, coloured, count, decay, dice, edged, filtered, glide, hertz, hump, noise,
                   save, sine, times)

SECONDS = 9
HUM = 588 / SECONDS  # a C, in whole waves


def hiss(middle, octaves):
    return in_unit_loudness(coloured(noise(SECONDS), lambda f: hump(f, middle, octaves)))


def in_unit_loudness(sound):
    return sound / sound.std()


def sides(air, events=0):
    """Both sides hear the same events, each in air of its own."""
    return np.array([air() + events, air() + events])


def swell(speed, depth):
    """Never falls below nothing."""
    return np.maximum(1 + depth * wander(SECONDS, speed), 0)


def scattered(sounds):
    """Here and there; what sounds beyond the end goes on at the beginning."""
    out = np.zeros(count(SECONDS))
    for at, sound in sounds:
        places = (int(at * RATE) + np.arange(len(sound))) % len(out)
        np.add.at(out, places, sound)
    return out


def echoing(loop, seconds, amount, top=4000):
    response = np.zeros(len(loop))
    tail = filtered(noise(seconds) * decay(seconds, seconds / 5), "bandpass", (200, top))
    response[count(0.03):count(0.03) + len(tail)] = amount * tail / np.linalg.norm(tail)
    response[0] = 1
    return np.fft.irfft(np.fft.rfft(loop) * np.fft.rfft(response), len(loop))


def drops(number, low, high):
    """Each falls at its own time, into its own depth."""
    for at, pitch in zip(dice.uniform(0, SECONDS, number), dice.uniform(low, high, number)):
        plop = edged(sine(glide(0.12, pitch, pitch * 1.5), 0.12) * decay(0.12, 0.02), 0.001)
        yield at, plop * dice.uniform(0.3, 1)


def wind():
    def air():
        gusts = swell(0.5, 0.7)
        return hiss(220, 1) * gusts + 0.5 * hiss(520, 0.7) * gusts**2 + 0.12 * hiss(900, 0.12) * gusts**3

    return sides(air)


def sea():
    """Waves run up the beach and hiss back."""
    wave = 2 * np.pi * times(SECONDS) / SECONDS
    run = np.exp(3 * (np.cos(3 * wave) - 1)) * (0.8 + 0.2 * np.cos(wave))
    back = np.roll(run, count(0.7))
    return sides(lambda: hiss(300, 1.2) * (0.25 + run) + 0.4 * hiss(2200, 1) * (0.08 + back))


def river():
    def air():
        return hiss(450, 1) * swell(3, 0.3) + 0.5 * hiss(1300, 0.8) * swell(9, 0.35)

    return sides(air, 0.5 * scattered(drops(300, 350, 1100)))


def mine():
    """Deep air, water that drips, and somebody who still digs."""
    picks = [(at, 0.5 * bell(pitch, 0.5, 0.07)) for at, pitch in ((1.4, 830), (2.15, 815), (2.9, 838), (6.6, 822))]
    events = echoing(scattered([*drops(7, 700, 1200), *picks]), 2.5, 1.2, 2500)
    return sides(lambda: hiss(120, 0.9) * swell(0.6, 0.3), 1.5 * events)


def ice_cave():
    """Thin air, and ice that rings."""
    rings = [(at, 0.25 * bell(hertz(note), 2, 0.5))
             for at, note in ((0.8, "B5"), (3.1, "F#6"), (5.2, "E6"), (7.3, "C#6"))]
    events = echoing(scattered([*drops(9, 1100, 1900), *rings]), 3.5, 1.5)
    return sides(lambda: 0.7 * hiss(420, 0.6) * swell(0.5, 0.4), 2 * events)


def base():
    """Generators, ventilation, and now and then a machine that reports."""
    hum = sum(gain * sine(pitch, SECONDS)
              for pitch, gain in ((HUM, 1), (2 * HUM, 0.7), (2 * HUM + 1 / 3, 0.5), (3 * HUM, 0.3), (4 * HUM, 0.2)))
    reports = [(at + 0.09 * step, edged(sine(hertz(note), 0.07), 0.005))
               for at, notes in ((2.2, ("G6", "C6")), (6.4, ("C6", "C6", "G6"))) for step, note in enumerate(notes)]
    return sides(lambda: 0.5 * hiss(400, 0.8), 0.8 * hum + 0.3 * echoing(scattered(reports), 1.5, 0.8))


def main():
    places = {"Wind": wind, "Sea": sea, "River": river, "Mine": mine, "IceCave": ice_cave, "Base": base}
    for name, make in places.items():
        save(f"Sounds/Places/{name}.ogg", 0.1 * in_unit_loudness(make()), quality=7)


if __name__ == "__main__":
    main()
