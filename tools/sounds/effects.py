#!/usr/bin/python3
"""Makes the one-shots and loops under content/Sounds."""

import numpy as np

from engines import SORTS, engine
from synth import (LOOP_QUALITY, bell, coloured, count, decay, dice, edged, filtered, glide, hertz, hump,
                   levelled, mixed, noise, pulse, room, save, saw, sine, swept, times)


def chimes(notes, gap, ring=0.2):
    return mixed(*((i * gap, bell(hertz(note), ring * 5, ring)) for i, note in enumerate(notes.split())))


def thump(seconds, high, low):
    return edged(sine(glide(seconds, high, low * 1.3, low), seconds) * decay(seconds, seconds / 4))


def beep(note, seconds):
    tone = sine(hertz(note), seconds) + 0.5 * filtered(pulse(hertz(note), seconds), "lowpass", 3500)
    return room(edged(tone, 0.005, seconds / 3), 0.4, 0.15)


def whoosh(seconds, top):
    """A flame that catches: a kick, rushing air and a rising whine."""
    air = swept(noise(seconds), glide(seconds, 350, top, top * 0.7, top * 0.4, 500), 1.6, band=True)
    whine = filtered(saw(glide(seconds, 130, top / 9, top / 7, top / 6), seconds), "lowpass", 1600)
    body = edged(2.2 * air + 0.3 * whine, 0.03, seconds / 2) * decay(seconds, seconds * 0.6)
    return mixed(body, 0.7 * thump(0.25, 170, 50))


def crackle(notes):
    sparks = filtered(noise(0.3) * (dice.random(count(0.3)) < 0.03), "highpass", 2500) * decay(0.3, 0.09)
    return mixed(chimes(notes, 0.05, 0.08), 1.5 * edged(sparks))


def fanfare():
    def horn(note, seconds):
        tone = saw(hertz(note), seconds) + saw(hertz(note) * 1.005, seconds, 0.3)
        return edged(swept(tone, glide(seconds, 1200, 4200, 3000, 2200, 1500)), 0.012, min(0.5, seconds / 2))

    call = [(i * 0.11, horn(note, 0.12)) for i, note in enumerate(("B4", "E5", "G#5"))]
    chord = [(0.36, 0.6 * horn(note, 1.2)) for note in ("E4", "B4", "G#5", "B5")]
    return room(mixed(*call, *chord, (0.36, 0.6 * chimes("E6 G#6 B6 E7", 0.07))), 0.9, 0.3)


def explosion():
    roar = swept(noise(1.0), glide(1.0, 6000, 900, 350, 150)) * decay(1.0, 0.28)
    return np.tanh(2 * mixed(edged(2 * roar, release=0.3), thump(0.6, 130, 35)))


def bump():
    knock = filtered(noise(0.15), "bandpass", (250, 2200)) * decay(0.15, 0.025)
    return mixed(thump(0.22, 210, 70), edged(1.4 * knock), 0.15 * bell(410, 0.2, 0.04))


def ball():
    return mixed(thump(0.25, 420, 190), 0.3 * bell(640, 0.25, 0.05))


def wander(seconds, speed):
    """A seamless, aimless movement between -1 and 1."""
    return levelled(coloured(noise(seconds), lambda f: (f > 0) * np.exp(-(f / speed) ** 2)), 1)


def squeal():
    phase = 2 * np.pi * 880 * times(2) + 3 * wander(2, 14) + 0.9 * wander(2, 120)
    tone = (np.sin(phase) + 0.35 * np.sin(2 * phase) + 0.3 * np.sin(1.5 * phase)) * (0.7 + 0.3 * wander(2, 25))
    return 0.5 * tone + levelled(coloured(noise(2), lambda f: hump(f, 1100, 1.3)), 1.1)


def crowd():
    def side():
        return sum(coloured(noise(6), lambda f: hump(f, middle, 0.45)) * gain * (1 + 0.5 * wander(6, 1.5))
                   for middle, gain in ((420, 0.8), (750, 1), (1200, 0.7), (2500, 0.2)))

    return np.array([side(), side()])


def rattle(seconds, low, high):
    """Wood and loose fittings."""
    return edged(filtered(noise(seconds), "bandpass", (low, high)) * decay(seconds, seconds / 5))


def hiss(seconds):
    return edged(filtered(noise(seconds), "highpass", 3500), 0.02, seconds / 2)


def chest_land():
    """Wood and fittings, and a small hop."""
    return mixed(thump(0.4, 150, 45), 1.2 * rattle(0.2, 200, 1500), (0.26, 0.35 * thump(0.2, 190, 80)),
                 (0.03, 0.1 * chimes("C#7 A6 E7", 0.045, 0.04)))


def chest_drop():
    """In step with the clip "chest_drop": it falls, lands, hops, and begins to knock from within."""
    fall = edged(sine(glide(0.4, 1500, 500), 0.4), 0.2, 0.03)
    landing = chest_land()
    knocks = [(0.98 + 0.08 * i, (0.16 + 0.04 * i) * mixed(thump(0.09, 260 + 25 * i, 130), 0.3 * bell(900 + 110 * i, 0.08, 0.02))) for i in range(6)]
    swell = edged(sine(glide(0.55, 330, 990), 0.55) * (0.6 + 0.4 * sine(24, 0.55)), 0.45, 0.04)
    return room(mixed(0.08 * fall, (0.4, landing), *knocks, (0.95, 0.14 * swell)), 0.4, 0.15)


def chest_burst():
    """The lid flies open on a bright chord, and glitter rains."""
    air = edged(swept(noise(0.9), glide(0.9, 1500, 7000, 3000), 1.5, band=True), 0.01, 0.5) * decay(0.9, 0.3)
    chord = sum(saw(hertz(note), 1.2) + saw(hertz(note) * 1.006, 1.2, 0.3) for note in ("E4", "B4", "E5", "G#5"))
    glow = edged(swept(chord, glide(1.2, 5000, 2400, 900)), 0.015, 0.6) * decay(1.2, 0.5)
    return room(mixed(thump(0.35, 220, 50), rattle(0.1, 500, 4000), 0.9 * air, 0.12 * glow,
                      (0.08, 0.22 * chimes("E6 B6 E7 G#7 B6 F#7 E7 B7", 0.065, 0.12))), 0.9, 0.3)


def rare_reward():
    def voice(note):
        return edged(sine(hertz(note) * (1 + 0.004 * sine(6, 1.1)), 1.1), 0.06, 0.7)

    return room(mixed(chimes("B5 E6 G#6 B6 E7 G#7", 0.05, 0.25), (0.1, 0.3 * sum(map(voice, ("E5", "G#5", "B5", "E6"))))), 0.9, 0.35)


def chest_open():
    air = edged(swept(noise(0.4), glide(0.4, 600, 5000), 2, band=True), 0.15, 0.15)
    return mixed(rattle(0.08, 600, 3500), (0.03, 0.8 * air), (0.2, 0.3 * chimes("B5 E6", 0.06, 0.1)))


def upgrade():
    ratchet = [(i * 0.06, rattle(0.05, 1200 + 300 * i, 5000)) for i in range(4)]
    return room(mixed(*ratchet, (0.26, 0.5 * chimes("E5 B5 E6 G#6", 0.07))), 0.6, 0.2)


def bubbles():
    return mixed(*((i * 0.055, edged(sine(glide(0.08, pitch, pitch * 2), 0.08) * decay(0.08, 0.03)))
                   for i, pitch in enumerate((300, 460, 380, 620, 540))))


def zap():
    arc = pulse(glide(0.6, 900, 140, 90), 0.6, 0.2) * (0.6 + 0.4 * sine(55, 0.6))
    return mixed(edged(arc * decay(0.6, 0.22), release=0.1), 0.25 * hiss(0.45))


def charge():
    hum = filtered(saw(glide(0.5, 160, 640), 0.5), "lowpass", 2200)
    return mixed(0.6 * edged(hum, 0.05, 0.12), (0.38, 0.6 * chimes("G#6 C#7", 0.055, 0.07)))


def splash():
    """The logo rushes in, and comes to stand with a chime."""
    arrival = mixed(0.8 * thump(0.25, 190, 55), 0.5 * chimes("E5 B5 E6 G#6", 0.05, 0.16))
    return edged(mixed(0.7 * whoosh(0.6, 3800), (0.45, arrival))[:count(1.35)], release=0.3)


def power_down():
    hum = filtered(saw(glide(1.1, 880, 220, 45), 1.1), "lowpass", 1800) * (0.65 + 0.35 * sine(glide(1.1, 30, 6), 1.1))
    return mixed(thump(0.3, 160, 50), 0.7 * edged(hum, 0.01, 0.35))


def alarm():
    return mixed(*((0.15 * step, beep("F#5" if step % 2 else "C6", 0.11)) for step in range(7)))


def big_rocket():
    """A heavy launch, and a siren that goes off into the distance."""
    rumble = filtered(noise(1.8), "lowpass", 220) * decay(1.8, 0.7)
    siren = filtered(saw(glide(1.7, 220, 520, 330, 470, 260), 1.7), "lowpass", 1500) * decay(1.7, 0.9)
    return mixed(thump(0.6, 110, 32), 4 * edged(rumble, 0.02, 0.5), (0.1, 0.4 * edged(siren, 0.1, 0.5)))


def salvo():
    """The rack turns to its next rocket, which leaves with a firework's whistle."""
    whistle = edged(sine(glide(0.55, 2900, 2300, 1200), 0.55), 0.03, 0.3)
    return mixed(*((i * 0.05, rattle(0.04, 900, 4000)) for i in range(3)), (0.08, 0.35 * whistle))


def cork(pitch):
    return edged(sine(glide(0.09, pitch, pitch * 2.4), 0.09) * decay(0.09, 0.03))


def bottle():
    return mixed(cork(260), (0.04, 0.3 * hiss(0.45)))


def bottles():
    """One is opened, and the others clink in their crate."""
    return mixed(cork(380), (0.06, 0.45 * chimes("D7 A6 F7", 0.07, 0.04)))


def turbo():
    """It spools up, and its valve flutters."""
    spool = edged(sine(glide(0.55, 900, 2600, 3400), 0.55), 0.15, 0.08)
    flutter = hiss(0.4) * (0.5 + 0.5 * sine(glide(0.4, 26, 14), 0.4))
    return mixed(0.5 * spool, (0.48, 0.8 * flutter))


def squeaks():
    """Wet bars that rub on each other."""
    return mixed(*((i * 0.09, edged(sine(glide(0.07, pitch, pitch * 1.5, pitch * 1.2), 0.07), 0.01))
                   for i, pitch in enumerate((1100, 1400, 1750))))


def flick(first, second):
    """A small lever that goes over: two quick notes, the first of them softer."""
    def knock(note):
        return edged(sine(hertz(note) * (1 + 0.25 * decay(0.09, 0.004)), 0.09) * decay(0.09, 0.022), 0.001)

    return mixed(0.6 * knock(first), (0.045, knock(second)))


LOOPS = ("EngineLow", "EngineMiddle", "EngineHigh", "Squeal", "Crowd")


def main():
    sounds = {
        "ButtonClick": (edged(sine(glide(0.09, 620, 980, 1040), 0.09) * decay(0.09, 0.025)), 0.45),
        "StartBeep": (beep("E5", 0.24), 0.4),
        "StartGo": (beep("E6", 0.75), 0.4),
        "Boost": (whoosh(1.1, 2800), 0.32),
        "Nitro": (whoosh(1.6, 4200), 0.75),
        "DriftStage1": (crackle("B5 E6"), 0.35),
        "DriftStage2": (crackle("E6 G#6 B6"), 0.4),
        "DriftBoost1": (whoosh(0.6, 2000), 0.28),
        "DriftBoost2": (whoosh(0.85, 2800), 0.34),
        "DriftBoost3": (mixed(whoosh(1.2, 3800), 0.12 * chimes("E6 B6 E7", 0.06)), 0.42),
        "Coin": (chimes("G#6 C#7", 0.055, 0.07), 0.17),
        "RaceFinished": (fanfare(), 0.7),
        "Explosion": (explosion(), 0.6),
        "Bump": (bump(), 0.5),
        "Ball": (ball(), 0.6),
        "EngineLow": (engine(SORTS["Engine"], 70), 0.6),
        "EngineMiddle": (engine(SORTS["Engine"], 116), 0.6),
        "EngineHigh": (engine(SORTS["Engine"], 170), 0.6),
        "Squeal": (squeal(), 0.3),
        "Crowd": (crowd(), 0.4),
        "ChestDrop": (chest_drop(), 0.7),
        "ChestOpen": (chest_open(), 0.5),
        "Reward": (room(chimes("E6 G#6 B6 E7", 0.06, 0.14), 0.6, 0.25), 0.45),
        "Upgrade": (upgrade(), 0.55),
        "ItemBox": (mixed(rattle(0.15, 500, 5000), 0.4 * chimes("B5 D#6 F#6", 0.04, 0.07)), 0.35),
        "Rocket": (mixed(whoosh(0.8, 6000), 0.25 * hiss(0.7)), 0.65),
        "Bomb": (mixed(thump(0.3, 330, 90), 0.8 * rattle(0.1, 300, 2500), (0.05, 0.08 * hiss(0.5))), 0.65),
        "Dynamite": (mixed(thump(0.18, 240, 110), rattle(0.1, 300, 1800), (0.1, 0.2 * hiss(0.6))), 0.55),
        "Soap": (bubbles(), 0.5),
        "Zap": (zap(), 0.55),
        "Overcharge": (mixed(whoosh(1.4, 5200), (0.1, 0.3 * charge()), 0.15 * hiss(1.1)), 0.7),
        "Battery": (charge(), 0.45),
        "PowerDown": (power_down(), 0.6),
        "Alarm": (alarm(), 0.3),
        "BigRocket": (big_rocket(), 0.6),
        "Salvo": (salvo(), 0.4),
        "Bottle": (bottle(), 0.5),
        "Bottles": (bottles(), 0.5),
        "Turbo": (turbo(), 0.35),
        "Squeaks": (squeaks(), 0.3),
        "SwitchOn": (flick("B4", "E5"), 0.4),
        "SwitchOff": (flick("E5", "B4"), 0.35),
        "Tab": (flick("E5", "G#5"), 0.35),
        "Slider": (edged(sine(glide(0.1, 1250, 900), 0.1) * decay(0.1, 0.012), 0.001), 0.2),
    }
    for name, (sound, peak) in sounds.items():
        save(f"Sounds/{name}.ogg", levelled(sound, peak), LOOP_QUALITY if name in LOOPS else 5)
    save("Films/Splash.ogg", levelled(splash(), 0.5))
    save("Sounds/ChestBurst.ogg", levelled(chest_burst(), 0.7), quality=5)
    save("Sounds/RareReward.ogg", levelled(rare_reward(), 0.5), quality=5)
    save("Sounds/ChestLand.ogg", levelled(chest_land(), 0.4), quality=5)
    save("Sounds/Landing.ogg", levelled(bell(hertz("B5"), 0.35, 0.06), 0.12), quality=5)


if __name__ == "__main__":
    main()
