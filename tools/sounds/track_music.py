#!/usr/bin/python3
"""Makes the pieces of the canyon, the peak and the moon, in the notation of music.py."""

from functools import cache

import numpy as np

from music import OCTAVE_BASS, Song, brass, cymbal, lead, mallet, piano, progression, snare
from synth import decay, edged, filtered, hertz, noise, pulse, save, saw, sine, swept, times


@cache
def twang(note, seconds, detune=0.0):
    """A steel string, bent up into its note."""
    seconds += 0.12
    pitch = hertz(note + detune - 0.7 * decay(seconds, 0.025))
    tone = swept(saw(pitch, seconds) + 0.5 * pulse(pitch, seconds, 0.18), 900 + 4200 * decay(seconds, 0.09), 1.8)
    return edged(tone * decay(seconds, 0.35), 0.002, 0.05)


@cache
def whistle(note, seconds):
    pitch = hertz(note + 0.3 * sine(6.2, seconds) * np.clip(times(seconds) / 0.25, 0, 1) - 1.2 * decay(seconds, 0.03))
    return edged(sine(pitch, seconds) + 0.12 * sine(2 * pitch, seconds), 0.025, 0.06)


@cache
def hoof(pitch):
    return edged(sine(pitch, 0.07) * decay(0.07, 0.014) + 0.3 * sine(2.7 * pitch, 0.07) * decay(0.07, 0.006), 0.0005)


@cache
def sleigh_bells():
    jingle = sum(sine(pitch, 0.16) for pitch in (5200, 6350, 7900)) / 3
    shaken = jingle * (1 + sine(47, 0.16)) / 2 + filtered(noise(0.16), "bandpass", (6000, 11000))
    return edged(shaken * decay(0.16, 0.045))


@cache
def laser(note, seconds):
    tone = saw(hertz(note - 0.1), seconds) + saw(hertz(note + 0.1), seconds, 0.3)
    return edged(0.6 * swept(tone, 1500 + 5000 * decay(seconds, 0.1), 2.2), 0.004, 0.04)


def arranged(tempo, chords, sections, accompany):
    """`sections` are eight bars each: (chord names, tune, instrument, gain). `accompany` plays one bar under them."""
    song = Song(tempo, 8 * len(sections))
    for number, (names, tune, instrument, gain) in enumerate(sections):
        song.beat(number * 8, "x", cymbal(0.4), 0.18)
        song.tune(number * 8, tune, instrument, gain)
        for bar, chord in enumerate(progression(chords, names), number * 8):
            accompany(song, bar, chord)
    return song.mix(loops=True)


def introduced(tempo, chords, tune, instrument, gain, accompany):
    """Four bars that lead into a piece. `accompany` plays one bar under them, more with each."""
    song = Song(tempo, len(chords))
    song.beat(0, "x", cymbal(0.4), 0.18)
    song.tune(0, tune, instrument, gain)
    for bar, chord in enumerate(chords):
        accompany(song, bar, chord)
    return edged(song.mix(loops=False))


CANYON_CHORDS = {"a": "A1 A3 C4 E4", "G": "G1 G3 B3 D4", "F": "F2 A3 C4 F4", "E": "E2 G#3 B3 E4", "C": "C2 G3 C4 E4",
                 "d": "D2 A3 D4 F4"}
CANYON_RIDE = """A3 - . A3 C4 D4 E4 - | A4 - G4 E4 - - D4 E4 | D4 - . B3 G3 B3 D4 - | E4 D4 C4 A3 - - . . |
                 A3 - . A3 C4 D4 F4 - | E4 - G4 E4 C4 - . . | D4 F4 A4 F4 D4 - C4 D4 | E4 - G#4 - B4 - . ."""
CANYON_CALL = """G5 - - - E5 G5 C6 - | B5 - - - G5 - D5 - | C6 - B5 A5 - - E5 - | A5 - - - - - G5 A5 |
                 G5 - - E5 - - C6 - | D6 - - A5 - - F5 - | B5 - - G#5 - - E5 - | A5 - - - - - . ."""


def canyon():
    def gallop(song, bar, chord):
        song.kicks(bar, "x...x...x...x...", 0.45)
        song.beat(bar, "....x...x.oxx.xx" if bar % 8 == 7 else "..oox.oo..oox.oo", snare(), 0.2)
        song.beat(bar, "x...x...x...x...", hoof(620), 0.14, -0.4)
        song.beat(bar, "..xo..xo..xo..xo", hoof(880), 0.12, 0.4)
        song.bass_line(bar, chord, [(0, 3, 0), (4, 3, 7), (8, 3, 0), (12, 2, 7), (14, 2, 12)], 0.25)
        song.chords(bar, chord, [(step, 1) for step in (2, 3, 6, 10, 11, 14)], twang, 0.026)

    ride, call = "a a G a F C d E", "C G a F C d E a"
    sections = [(ride, CANYON_RIDE, twang, 0.24)] * 2
    sections += [(call, CANYON_CALL, whistle, 0.17), (call, CANYON_CALL, lead, 0.16)]
    return arranged(144, CANYON_CHORDS, sections, gallop)


def canyon_intro():
    drums = ("." * 16, "............o.oo", "....x.......x.oo", "o.o.o.o.ooxoxxxx")

    def saddle_up(song, bar, chord):
        song.kicks(bar, "x.......x......." if bar < 2 else "x...x...x...x...", 0.45)
        song.beat(bar, "..xo..xo..xo..xo", hoof(880), 0.06 + 0.02 * bar, 0.4)
        song.beat(bar, drums[bar], snare(), 0.2)
        song.bass_line(bar, chord, [(0, 6, 0), (8, 6, 7)], 0.25)
        song.chords(bar, chord, [(0, 2), (3, 1), (6, 2), (10, 1), (11, 1), (14, 1)], twang, 0.026)

    call = "A3 - C4 D4 E4 - - - | G4 - E4 D4 B3 - - - | C4 - F4 G4 A4 - - - | G#4 - B4 - E5 - - -"
    return introduced(144, progression(CANYON_CHORDS, "a G F E"), call, twang, 0.24, saddle_up)


PEAK_CHORDS = {"D": "D2 A3 D4 F#4", "G": "G1 G3 B3 D4", "A": "A1 A3 C#4 E4", "b": "B1 F#3 B3 D4", "e": "E2 G3 B3 E4",
               "f#": "F#2 A3 C#4 F#4"}
PEAK_FLAKES = """A5 . F#5 A5 D6 . A5 . | B5 A5 F#5 D5 F#5 - . . | G5 . D5 G5 B5 . D6 . | C#6 B5 A5 E5 A5 - . . |
                 A5 . F#5 A5 D6 . F#6 . | E6 C#6 A5 F#5 A5 - C#6 . | B5 G5 E5 G5 B5 . E6 D6 | C#6 - A5 - E5 - . ."""
PEAK_LIGHTS = """D6 - - - B5 - G5 A5 | C#6 - - - E6 - - - | C#6 - - A5 - - F#5 A5 | B5 - - - - - D6 C#6 |
                 B5 - - G5 - - E5 G5 | A5 - - C#6 - - E6 - | F#6 - - D6 - - A5 - | E6 - C#6 - A5 - . ."""


def peak():
    def sleigh_ride(song, bar, chord):
        song.kicks(bar, "x.....x.x.......", 0.48)
        song.beat(bar, "....x.....ooxoxx" if bar % 8 == 7 else "....x.......x...", snare(), 0.22)
        song.beat(bar, "x.oox.oox.oox.oo", sleigh_bells(), 0.13, 0.3)
        song.bass_line(bar, chord, [(0, 3, 0), (4, 2, 12), (6, 2, 0), (8, 3, 7), (12, 2, 12), (14, 2, 7)], 0.23)
        song.chords(bar, chord, [(0, 2), (2, 4), (6, 4), (10, 6)], piano, 0.05)
        if bar >= 8:
            song.arpeggio(bar, chord, 0.05)

    flakes, lights = "D b G A D f# e A", "G A f# b e A D A"
    sections = [(flakes, PEAK_FLAKES, mallet, 0.2)] * 2
    sections += [(lights, PEAK_LIGHTS, lead, 0.15), (lights, PEAK_LIGHTS, mallet, 0.22)]
    return arranged(164, PEAK_CHORDS, sections, sleigh_ride)


def peak_intro():
    def harness(song, bar, chord):
        song.kicks(bar, "x..............." if bar < 2 else "x.....x.x.......", 0.48)
        song.beat(bar, "x...x...x...x..." if bar < 2 else "x.oox.oox.oox.oo", sleigh_bells(), 0.13, 0.3)
        song.beat(bar, "o.o.o.ooooxoxxxx" if bar == 3 else "." * 16, snare(), 0.22)
        song.bass_line(bar, chord, [(0, 8, 0), (8, 6, 7)], 0.21)
        song.chords(bar, chord, [(0, 6), (6, 10)], piano, 0.05)

    chime = "D6 . A5 . F#5 . A5 . | B5 . G5 . D5 - . . | E5 . A5 . C#6 . E6 . | D6 C#6 B5 A5 E5 - A5 -"
    return introduced(164, progression(PEAK_CHORDS, "D G A A"), chime, mallet, 0.2, harness)


MOON_CHORDS = {"c": "C2 G3 C4 Eb4", "Ab": "Ab1 Ab3 C4 Eb4", "Bb": "Bb1 F3 Bb3 D4", "f": "F2 Ab3 C4 F4",
               "Eb": "Eb2 G3 Bb3 Eb4", "G": "G1 G3 B3 D4"}
MOON_SIGNAL = """C5 . C5 G5 . Eb5 . C6 | - Bb5 G5 . Eb5 F5 G5 . | C5 . C5 Ab5 . Eb5 . C6 | - D6 Bb5 . F5 - . . |
                 C5 . C5 G5 . Eb5 . C6 | - Eb6 C6 . Ab5 G5 Ab5 . | F5 . Ab5 C6 . Ab5 F5 . | G5 - B5 - D6 - . ."""
MOON_ORBIT = """Eb5 - - - C6 - - - | D6 - - - - - Bb5 - | G5 - - - Eb6 - D6 - | C6 - - - - - . . |
                Ab5 - - - F6 - - - | Eb6 - - - C6 - Ab5 - | Bb5 - - - D6 - F6 - | D6 - - - B5 - - -"""


def moon():
    def pulse_beat(song, bar, chord):
        song.kicks(bar, "x...x...x...x...", 0.55)
        song.beat(bar, "o.o.o.o.xoxoxxxx" if bar % 8 == 7 else "....x.......x...", snare(), 0.24)
        song.beat(bar, "..x...x...x...x.", cymbal(0.06), 0.15, -0.2)
        song.beat(bar, "oo.ooo.ooo.ooo.o", cymbal(0.01), 0.12, 0.3)
        song.bass_line(bar, chord, [(step + half, 1, above) for step, _, above in OCTAVE_BASS for half in (0, 1)], 0.24)
        song.chords(bar, chord, [(0, 16)], brass, 0.03)
        song.arpeggio(bar, chord, 0.08)

    signal, orbit = "c c Ab Bb c Ab f G", "Ab Bb Eb c f Ab Bb G"
    sections = [(signal, MOON_SIGNAL, laser, 0.17)] * 2
    sections += [(orbit, MOON_ORBIT, whistle, 0.16), (orbit, MOON_ORBIT, laser, 0.16)]
    return arranged(136, MOON_CHORDS, sections, pulse_beat)


def moon_intro():
    def countdown(song, bar, chord):
        song.kicks(bar, "x..............." if bar < 2 else "x...x...x...x...", 0.55)
        song.beat(bar, "o...o...o...o..." if bar < 2 else "oo.ooo.ooo.ooo.o", cymbal(0.01), 0.12, 0.3)
        song.beat(bar, "o...o...o.o.xxxx" if bar == 3 else "." * 16, snare(), 0.24)
        song.bass_line(bar, chord, [(0, 14, 0)], 0.22)
        song.chords(bar, chord, [(0, 16)], brass, 0.03)
        song.arpeggio(bar, chord, 0.03 + 0.015 * bar)

    beacon = "C5 . . G5 . . C6 - | - - . Eb5 . . Ab5 - | - - . F5 . . Bb5 - | B5 . D6 . G5 - - -"
    return introduced(136, progression(MOON_CHORDS, "c Ab Bb G"), beacon, laser, 0.16, countdown)


if __name__ == "__main__":
    for piece in (canyon, peak, moon):
        save(f"Music/{piece.__name__.title()}Loop.ogg", piece(), quality=1)
    for name, intro in (("Canyon", canyon_intro), ("Peak", peak_intro), ("Moon", moon_intro)):
        save(f"Music/{name}Intro.ogg", intro(), quality=1)
