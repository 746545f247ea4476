#!/usr/bin/python3
"""Makes the pieces under content/Music.

A tune is written in eighths: a note's name begins a note, "-" holds it, "." is a rest. A rhythm is written in
sixteenths: "x" is a beat, "o" a soft one. A bar's chord is a list of notes, lowest first.
"""

from functools import cache

import numpy as np

from synth import (bell, count, decay, edged, filtered, glide, hertz, levelled, noise, pulse, room, save, saw, semitone,
                   sine, swept, times)


@cache
def kick():
    return edged(np.tanh(1.8 * sine(48 + 120 * decay(0.26, 0.022), 0.26) * decay(0.26, 0.085)), 0.0005)


@cache
def snare():
    rattle = filtered(noise(0.22), "bandpass", (1200, 9000)) * decay(0.22, 0.055)
    return edged(1.3 * rattle + 0.6 * sine(glide(0.22, 230, 170), 0.22) * decay(0.22, 0.04), 0.0005)


@cache
def cymbal(ring):
    return edged(filtered(noise(ring * 5), "bandpass", (6500, 14000)) * decay(ring * 5, ring), 0.0005)


@cache
def bass(note, seconds):
    growl = swept(saw(hertz(note), seconds), 320 + 1500 * decay(seconds, 0.06), 1.4)
    return edged(0.7 * growl + 0.6 * sine(hertz(note), seconds), 0.003, 0.025)


@cache
def brass(note, seconds, detune):
    tone = saw(hertz(note + detune), seconds, note * 0.37) + saw(hertz(note - detune / 3), seconds, note * 0.11)
    return edged(swept(tone, 1300 + 3000 * decay(seconds, 0.12)), 0.006, 0.05)


@cache
def piano(note, seconds, detune):
    phase = 2 * np.pi * hertz(note + detune / 2) * times(seconds)
    return edged(np.sin(phase + 1.4 * decay(seconds, 0.18) * np.sin(phase)) * decay(seconds, 0.7), 0.003, 0.06)


@cache
def lead(note, seconds):
    pitch = hertz(note + 0.16 * sine(5.8, seconds) * np.clip(times(seconds) / 0.2 - 0.8, 0, 1))
    tone = pulse(pitch, seconds, 0.35) + 0.45 * saw(pitch * 1.004, seconds) + 0.3 * sine(pitch / 2, seconds)
    return edged(filtered(tone, "lowpass", 4200) * (0.7 + 0.3 * decay(seconds, 0.08)), 0.006, 0.04)


@cache
def mallet(note, seconds):
    return bell(hertz(note), seconds + 0.5, 0.22)


@cache
def pluck(note):
    return edged(filtered(pulse(hertz(note), 0.2, 0.25), "lowpass", 3600) * decay(0.2, 0.05))


@cache
def flute(note, seconds):
    pitch = hertz(note + 0.12 * sine(5.2, seconds) * np.clip(times(seconds) / 0.3 - 0.6, 0, 1))
    return edged(sine(pitch, seconds) + 0.25 * sine(2 * pitch, seconds) + 0.08 * sine(3 * pitch, seconds), 0.03, 0.08)


@cache
def strings(note, seconds, detune):
    """They swell while the chord before dies away."""
    seconds += 0.45
    tone = sum(saw(hertz(note + detune * spread), seconds, 0.3 * spread) for spread in (1, -0.7, 0.4))
    return edged(filtered(tone, "lowpass", 1300), 0.5, 0.4)


class Song:
    """Collects what the instruments play. Drums and bass stay dry; the rest shares a room and makes way for the kick."""

    TAIL = 3

    def __init__(self, tempo, bars):
        self.sixteenth = 15 / tempo
        self.length = count(bars * 16 * self.sixteenth)
        self.dry, self.wet = np.zeros((2, 2, self.length + count(self.TAIL)))
        self.duck = np.ones(self.dry.shape[1])

    def put(self, bus, bar, step, sound, gain, pan=0.0):
        at = count((bar * 16 + step) * self.sixteenth)
        bus[:, at:at + len(sound)] += np.outer([1 - pan, 1 + pan], sound * gain)

    def beat(self, bar, rhythm, sound, gain, pan=0.0):
        for step, mark in enumerate(rhythm):
            if mark != ".":
                self.put(self.dry, bar, step, sound, gain * (1 if mark == "x" else 0.45), pan)

    def kicks(self, bar, rhythm, gain):
        self.beat(bar, rhythm, kick(), gain)
        dip = 1 - 0.4 * edged(decay(0.25, 0.09), 0.005)
        for step in (step for step, mark in enumerate(rhythm) if mark == "x"):
            at = count((bar * 16 + step) * self.sixteenth)
            self.duck[at:at + len(dip)] *= dip

    def bass_line(self, bar, chord, figure, gain):
        """`figure` lists step, length and semitones above the chord's root."""
        for step, length, above in figure:
            self.put(self.dry, bar, step, bass(semitone(chord[0]) + above, length * self.sixteenth * 0.9), gain)

    def chords(self, bar, chord, figure, instrument, gain):
        for step, length in figure:
            for note in chord[1:]:
                for side in (-1, 1):
                    sound = instrument(semitone(note), length * self.sixteenth, side * 0.09)
                    self.put(self.wet, bar, step, sound, gain, side * 0.7)

    def arpeggio(self, bar, chord, gain):
        for step in range(16):
            note = semitone(chord[1:][(0, 1, 2, 1)[step % 4]]) + (24 if step % 8 > 3 else 12)
            self.put(self.wet, bar, step, pluck(note), gain, 0.5 if step % 2 else -0.5)

    def tune(self, bar, text, instrument, gain, shift=0):
        marks = text.replace("|", " ").split()
        for eighth, mark in enumerate(marks):
            if mark in "-.":
                continue
            held = next((i for i, later in enumerate(marks[eighth + 1:]) if later != "-"), len(marks) - eighth - 1)
            sound = instrument(semitone(mark) + shift, (held + 0.92) * 2 * self.sixteenth)
            for delay, echo, pan in ((0, 1, 0), (3, 0.2, -0.7), (6, 0.09, 0.7)):
                self.put(self.wet, bar, eighth * 2 + delay, sound, gain * echo, pan)

    def mix(self, loops):
        """A loop's tail sounds on into its beginning."""
        size = self.dry.shape[1]
        whole = self.dry + np.array([room(side, 1.4, 0.3)[:size] for side in self.wet]) * self.duck
        if loops:
            whole[:, :size - self.length] += whole[:, self.length:]
        return np.tanh(whole[:, :self.length]) * 0.8


def progression(chords, names):
    return [chords[name].split() for name in names.split()]


RACE_CHORDS = {"E": "E2 G#3 B3 E4", "A": "A1 A3 C#4 E4", "B": "B1 F#3 B3 D#4", "c#": "C#2 G#3 C#4 E4",
               "D": "D2 A3 D4 F#4", "f#": "F#2 A3 C#4 F#4", "g#": "G#1 G#3 B3 D#4", "C": "C2 G3 C4 E4"}
RACE_VERSE = """B4 . E5 . F#5 G#5 - E5 | - - B4 . G#5 F#5 E5 . | F#5 - - D5 - - A4 . | C#5 D5 C#5 A4 - - . . |
                B4 . E5 . F#5 G#5 - B5 | - - G#5 . B5 C#6 B5 . | A5 - - F#5 - - D5 E5 | F#5 - - - D#5 - . ."""
RACE_CHORUS = """C#6 - - B5 - - A5 - | B5 - - F#5 - - G#5 A5 | B5 - - G#5 - - D#5 F#5 | E5 - - - . E5 F#5 G#5 |
                 A5 - - G#5 - - F#5 - | G#5 - - B5 - - E6 - | E6 - - C6 - - G5 - | F#5 - A5 - D6 - - ."""
RACE_BREAK = """G#5 - - - E5 - C#5 - | E5 - - - - - . . | G#5 - - - E5 - B4 - | D#5 - - - F#5 - . . |
                G#5 - - - E5 - C#5 - | A5 - - - C#6 - - - | C6 - - - G5 - - - | B5 - - - - - . ."""
DRIVING_BASS = [(step, 2, 12 if step in (6, 14) else 0) for step in range(0, 16, 2)]
OCTAVE_BASS = [(step, 2, 12 if step % 4 else 0) for step in range(0, 16, 2)]


def race_drums(song, bar, fills):
    song.kicks(bar, "x...x...x...x...", 0.5)
    song.beat(bar, "....x...x.oxoxxx" if fills else "....x.......x..o", snare(), 0.27)
    song.beat(bar, "oo.ooo.ooo.ooo.o", cymbal(0.014), 0.13, 0.3)
    song.beat(bar, "..x...x...x...x.", cymbal(0.05), 0.12, -0.2)


def race_loop():
    verse = progression(RACE_CHORDS, "E E D A E E D B")
    chorus = progression(RACE_CHORDS, "A B g# c# f# E C D")
    pause = progression(RACE_CHORDS, "c# A E B c# A C B")
    sections = [(verse, RACE_VERSE), (verse, RACE_VERSE), (chorus, RACE_CHORUS), (pause, RACE_BREAK),
                (chorus, RACE_CHORUS)]
    song = Song(152, 8 * len(sections))
    for number, (chords, tune) in enumerate(sections):
        first = number * 8
        song.beat(first, "x", cymbal(0.4), 0.2)
        song.tune(first, tune, mallet if chords is pause else lead, 0.17)
        if number in (1, 4):
            song.tune(first, tune, mallet, 0.05, shift=12)
        for bar, chord in enumerate(chords, first):
            if chords is pause and bar < first + 4:
                song.kicks(bar, "x.....x...x.....", 0.45)
                song.beat(bar, "..o...o...o...o.", cymbal(0.05), 0.12)
            else:
                race_drums(song, bar, fills=bar % 8 == 7)
            song.bass_line(bar, chord, OCTAVE_BASS if chords is chorus else DRIVING_BASS, 0.24)
            stabs = [(0, 2), (3, 2), (6, 3), (10, 2), (14, 2)] if chords is verse else [(0, 6), (6, 6), (12, 4)]
            song.chords(bar, chord, stabs, brass, 0.032)
            if number > 0:
                song.arpeggio(bar, chord, 0.06)
    return song.mix(loops=True)


def race_intro():
    chords = progression(RACE_CHORDS, "E D C B")
    song = Song(152, len(chords))
    song.beat(0, "x", cymbal(0.4), 0.2)
    song.tune(0, "B4 . E5 . F#5 G#5 - - | A4 . D5 . E5 F#5 - - | G4 . C5 . D5 E5 - - | F#5 - - - B5 - - -", lead, 0.16)
    for bar, chord in enumerate(chords):
        song.kicks(bar, "x.....x.....x...", 0.5)
        song.beat(bar, "o.o.o.o.ooooxxxx" if bar == 3 else "............o.oo", snare(), 0.24)
        song.bass_line(bar, chord, [(0, 6, 0), (6, 6, 0), (12, 4, 0)], 0.24)
        song.chords(bar, chord, [(0, 6), (6, 6), (12, 4)], brass, 0.036)
        song.arpeggio(bar, chord, 0.03 + 0.012 * bar)
    return edged(song.mix(loops=False))


MENU_CHORDS = {"A": "A1 G#3 C#4 E4", "f#": "F#2 A3 C#4 E4", "b": "B1 A3 D4 F#4", "E": "E2 G#3 B3 D4",
               "D": "D2 A3 C#4 F#4", "c#": "C#2 G#3 B3 E4"}
MENU_THEME = """. . E5 F#5 . A5 - E5 | - - . C#5 E5 C#5 A4 . | . . D5 E5 . F#5 - A5 | G#5 - E5 - - - . . |
                . . E5 F#5 . A5 - C#6 | - - A5 B5 A5 F#5 . | D5 . F#5 A5 . F#5 D5 . | B4 - E5 - - - . . |
                F#5 - - A5 - - C#6 - | B5 - - G#5 - - E5 - | D5 - F#5 - A5 - B5 A5 | C#6 - - - A5 - . . |
                F#5 - - A5 - - D6 - | B5 - - G#5 - - E5 G#5 | A5 - F#5 - D5 - F#5 - | E5 - - - - - . ."""
MENU_STROLL = """F#5 - A5 - D6 - C#6 A5 | B5 - - G#5 - - E5 - | E5 - G#5 - B5 - G#5 - | A5 - - - . C#5 E5 F#5 |
                 A5 - F#5 - D5 - F#5 - | G#5 - B5 - - - E5 - | C#6 - - B5 - - A5 - | E5 - - - - - . . |
                 F#5 - A5 - D6 - E6 - | D6 - - B5 - - G#5 - | G#5 - B5 - E6 - B5 - | C#6 - - - . A5 B5 C#6 |
                 D6 - C#6 - B5 - F#5 - | E6 - - B5 - - G#5 - | A5 - B5 - C#6 - D6 - | B5 - - - - - . ."""
MENU_REST = """E5 - - - - - A5 - | G#5 - - - E5 - - - | F#5 - - - - - A5 - | D5 - - - - - . . |
               C#5 - - - - - F#5 - | E5 - - - A5 - - - | G#5 - - - - - B5 - | E5 - - - - - . . |
               D5 - - - - - F#5 - | B5 - - - A5 - - - | F#5 - - - - - A5 - | C#6 - - - A5 - - - |
               B5 - - - - - A5 - | E5 - - - C#5 - - - | D5 - - - E5 - G#5 - | B5 - - - - - . ."""


def menu_beat(song, bar, chord):
    song.kicks(bar, "x.....o.x.o.....", 0.42)
    song.beat(bar, "....x.......x.oo" if bar % 4 == 3 else "....x.......x...", snare(), 0.15)
    song.beat(bar, "o.xoo.xoo.xoo.xo", cymbal(0.016), 0.09, 0.3)
    song.bass_line(bar, chord, [(0, 3, 0), (3, 1, 0), (6, 2, 7), (8, 2, 0), (11, 1, 12), (14, 2, 7)], 0.22)
    song.chords(bar, chord, [(0, 3), (3, 3), (6, 4), (11, 4)], piano, 0.05)


def menu_calm(song, bar, chord, wakes):
    """No drums but a few soft ones as it `wakes`, up to the fill that leads back to the theme."""
    song.bass_line(bar, chord, [(0, 14, 0)], 0.1)
    song.chords(bar, chord, [(0, 16)], strings, 0.014)
    song.chords(bar, chord, [(0, 6), (6, 10)], piano, 0.03)
    song.arpeggio(bar, chord, 0.022)
    if wakes:
        song.beat(bar, "o.......o.......", kick(), 0.3)
        song.beat(bar, "..o...o...o...oo", cymbal(0.016), 0.09, 0.3)


def menu_loop():
    theme = progression(MENU_CHORDS, "A f# b E A f# b E D c# b f# D c# b E")
    stroll = progression(MENU_CHORDS, "D E c# f# b E A A D E c# f# b c# D E")
    rest = progression(MENU_CHORDS, "A A D D f# f# E E b b D D A A E E")
    song = Song(112, 48)
    song.tune(0, MENU_THEME, mallet, 0.17)
    song.tune(16, MENU_STROLL, flute, 0.085)
    song.tune(32, MENU_REST, mallet, 0.12)
    for bar, chord in enumerate(theme + stroll):
        menu_beat(song, bar, chord)
        if bar >= 8:
            song.arpeggio(bar, chord, 0.03)
    for bar, chord in enumerate(rest, 32):
        menu_calm(song, bar, chord, wakes=bar >= 40)
    song.beat(47, "........o.o.oxox", snare(), 0.12)
    return song.mix(loops=True)


def main():
    save("Music/CityIntro.ogg", race_intro(), quality=2)
    save("Music/CityLoop.ogg", race_loop(), quality=2)
    save("Music/MenuLoop.ogg", levelled(menu_loop(), 0.6), quality=2)


if __name__ == "__main__":
    main()
