#!/usr/bin/python3
"""Makes the karts' engines: a few loops under content/Sounds/Engines, and for each kart the layers that it plays.

An engine is a row of bangs that ring in an exhaust pipe. A sort of engine has two loops, one for low and one for high
revs, and a kart picks sorts, how loud each is, and how fast they fire.
"""

import json
from dataclasses import dataclass, field

import numpy as np

from synth import CONTENT, LOOP_QUALITY, RATE, coloured, count, dice, hump, levelled, noise, save, sine, times

SECONDS = 2
# The bangs a second of a kart whose pace is 1, by the share of its highest revs.
PACE = ((0, 35), (0.35, 61), (1, 190))


@dataclass
class Sort:
    bangs: tuple  # how loud each is, in turns
    pipe: tuple  # (hertz, octaves, loudness)
    late: tuple = (0,)  # by what share of its time a bang comes late, in turns
    uneven: float = 0.012
    drive: float = 2.2
    rasp: float = 0.5
    loops: dict = field(default_factory=lambda: {"Low": 80, "High": 160})  # bangs a second


SORTS = {
    # The plain engine of a kart; effects.py makes its loops.
    "Engine": Sort((1, 0.72, 0.9, 0.62), ((150, 1.5, 1), (520, 0.6, 0.5), (1300, 0.8, 0.17)),
                   loops={"Low": 70, "Middle": 116, "High": 170}),
    # Eight cylinders that fire in no even order.
    "Rumble": Sort((1, 0.6, 0.95, 0.8, 0.55, 1, 0.7, 0.85), ((120, 1.1, 0.6), (340, 0.8, 1), (950, 0.8, 0.6)),
                   (0, 0.12, 0, -0.1, 0.08, 0, 0.12, -0.06), drive=2.6),
    # One big cylinder.
    "Thump": Sort((1, 0.34), ((170, 1, 0.8), (480, 0.6, 0.9), (1250, 0.7, 0.35)), (0, 0.16), drive=2.8, rasp=0.8),
    # Many small ones, which run as smoothly as a siren.
    "Song": Sort((1, 0.97, 0.99, 0.95), ((320, 0.9, 1), (900, 0.8, 0.4), (1900, 0.6, 0.08)), uneven=0.003, drive=1.9,
                 rasp=0.15),
}


def engine(sort, firing):
    """Seamless, like all loops here."""
    bangs = np.zeros(count(SECONDS))
    for i in range(SECONDS * firing):
        late = sort.late[i % len(sort.late)] + dice.normal(0, sort.uneven)
        bangs[int((i + late) * RATE / firing) % len(bangs)] = sort.bangs[i % len(sort.bangs)] * dice.uniform(0.88, 1)
    pipe = coloured(bangs, lambda f: sum(gain * hump(f, middle, octaves) for middle, octaves, gain in sort.pipe))
    pipe = levelled(pipe, 1)
    rasp = coloured(noise(SECONDS) * np.abs(pipe), lambda f: hump(f, 2200, 1))
    return coloured(np.tanh(sort.drive * pipe + sort.rasp * rasp), lambda f: (f > 35) / (1 + (f / 3500) ** 2))


def turbine():
    """A whine that belongs to no bang, in a stream of air."""
    flutter = sine(6, SECONDS) + 0.6 * sine(10.5, SECONDS)
    whine = sum(gain * np.sin(2 * np.pi * pitch * times(SECONDS) + 0.4 * flutter * pitch / 480)
                for pitch, gain in ((480, 1), (484.5, 0.7), (720, 0.4), (960, 0.2), (1447.5, 0.06)))
    air = coloured(noise(SECONDS), lambda f: hump(f, 420, 1) + 0.35 * hump(f, 1500, 0.8))
    return 0.16 * whine + air / air.std() * 0.4


@dataclass
class Kart:
    pace: float
    sorts: dict  # how loud each is
    whistle: float = 0  # how loud its turbine is


KARTS = {
    "Kart": Kart(1, {"Engine": 1}),
    "Hotrod": Kart(0.8, {"Rumble": 1}),
    "Buggy": Kart(0.71, {"Thump": 0.8, "Rumble": 0.5}),
    "Sport": Kart(1.19, {"Song": 0.6, "Engine": 0.4}, 0.12),
    "Dirt": Kart(1.33, {"Thump": 0.9}),
    "Quad": Kart(0.6, {"Rumble": 1, "Thump": 0.4}),
    "Formula": Kart(1.68, {"Song": 0.65}),
    "Rocket": Kart(0.89, {"Rumble": 0.5}, 0.55),
}
# An engine is louder the harder it works: in a drift and with a boost above all.
EFFORT = ((0, 0.4), (0.35, 0.4), (0.88, 0.4), (1, 0.9))
# The revs between which a loop hands over to the next, for a sort with so many.
HANDOVERS = {2: ((0.4, 0.6),), 3: ((0.4, 0.6), (0.68, 0.86))}


def at(points, place):
    return np.interp(place, *zip(*points))


def curve(value, *places):
    """Without points that lie on the line between their neighbours."""
    points = [[place, round(float(value(place)), 3)] for place in sorted({0, 1, *places})]
    return [point for before, point, after in zip([None, *points], points, [*points[1:], None])
            if before is None or after is None or abs(at((before, after), point[0]) - point[1]) > 0.002]


def layers(kart):
    for name, loudness in kart.sorts.items():
        loops = SORTS[name].loops
        handovers = HANDOVERS[len(loops)]
        bends = [place for start, end in handovers for place in (start, (start + end) / 2, end)]
        for number, (loop, firing) in enumerate(loops.items()):

            def volume(revs):
                """Two loops that differ are as loud together as one alone when their squares add up to one."""
                begun = [at(((start, 0), (end, 1)), revs) for start, end in handovers]
                share = ([1, *begun][number] * (1 - [*begun, 0][number])) ** 0.5
                return loudness * at(EFFORT, revs) * share

            yield {"clip": file_of(name, loop),
                   "volumeCurve": curve(volume, *bends, *(place for place, _ in EFFORT)),
                   "pitchCurve": curve(lambda revs: kart.pace * at(PACE, revs) / firing, *(place for place, _ in PACE))}
    if kart.whistle:
        yield {"clip": "Sounds/Engines/Turbine.ogg",
               "volumeCurve": curve(lambda revs: kart.whistle * at(EFFORT, revs), *(place for place, _ in EFFORT)),
               "pitchCurve": [[0, 0.5], [0.35, 0.6], [1, 1.5]]}


def file_of(sort, loop):
    return f"Sounds/{'' if sort == 'Engine' else 'Engines/'}{sort}{loop}.ogg"


def as_loud_as_others(sound):
    return sound * (0.17 / sound.std())


def main():
    for name, sort in list(SORTS.items())[1:]:
        for loop, firing in sort.loops.items():
            save(file_of(name, loop), as_loud_as_others(engine(sort, firing)), LOOP_QUALITY)
    save("Sounds/Engines/Turbine.ogg", as_loud_as_others(turbine()), LOOP_QUALITY)
    for name, kart in KARTS.items():
        lines = ",\n  ".join(json.dumps(layer) for layer in layers(kart))
        text = f'{{"type": "EngineSoundDef", "engineSounds": [\n  {lines}]}}\n'
        (CONTENT / f"Sounds/Engines/{name}.json").write_text(text)


if __name__ == "__main__":
    main()
