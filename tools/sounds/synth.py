"""A small synthesiser: every sound is a numpy array of samples, or two rows of them for stereo."""

import subprocess
from pathlib import Path

import numpy as np
from scipy import signal

RATE = 44100
CONTENT = Path(__file__).resolve().parents[2] / "content"

# With less, the end of a loop misses its beginning by so much that it ticks.
LOOP_QUALITY = 9

dice = np.random.default_rng(7)


def count(seconds):
    return int(round(seconds * RATE))


def times(seconds):
    return np.arange(count(seconds)) / RATE


def hertz(note):
    """Of a name such as "F#4", or of a number of semitones with A4 at 69."""
    return 440 * 2 ** ((semitone(note) - 69) / 12)


def semitone(note):
    if not isinstance(note, str):
        return note
    step = "C D EF G A B".index(note[0]) + note.count("#") - note[1:].count("b")
    return step + 12 * (int(note[-1]) + 1)


def glide(seconds, *values):
    """Through the values at even distances, by equal ratios: for pitches and cut-offs."""
    return np.exp(np.interp(times(seconds), np.linspace(0, seconds, len(values)), np.log(values)))


def cycles(frequency, seconds):
    return np.cumsum(np.broadcast_to(frequency, count(seconds))) / RATE


def sine(frequency, seconds):
    return np.sin(2 * np.pi * cycles(frequency, seconds))


def saw(frequency, seconds, phase=0.0):
    """With its edge rounded over two samples, so that high notes don't fold back as noise."""
    step = np.broadcast_to(frequency, count(seconds)) / RATE
    at = (cycles(frequency, seconds) + phase) % 1
    after, before = np.clip(1 - at / step, 0, 1), np.clip(1 + (at - 1) / step, 0, 1)
    return 2 * at - 1 + after**2 - before**2


def pulse(frequency, seconds, width=0.5):
    return (saw(frequency, seconds) - saw(frequency, seconds, width)) / 2


def noise(seconds):
    return dice.uniform(-1, 1, count(seconds))


def decay(seconds, length):
    return np.exp(-times(seconds) / length)


def bell(frequency, seconds, ring=0.25):
    partials = ((1, 1, 1), (2, 0.4, 0.6), (3.01, 0.18, 0.35), (4.2, 0.1, 0.2))
    return edged(sum(gain * sine(frequency * ratio, seconds) * decay(seconds, ring * life)
                     for ratio, gain, life in partials if frequency * ratio < RATE / 2))


def edged(sound, attack=0.002, release=0.02):
    """Faded in and out, so that it neither begins nor ends with a click."""
    at = np.arange(sound.shape[-1]) / RATE
    return sound * np.clip(at / attack, 0, 1) * np.clip((at[-1] - at) / release, 0, 1)


def filtered(sound, kind, cutoff):
    return signal.sosfilt(signal.butter(2, cutoff, kind, fs=RATE, output="sos"), sound)


def swept(sound, cutoffs, resonance=1.0, band=False):
    """Through a low-pass or band-pass whose cut-off changes with every sample."""
    out = np.empty(len(sound))
    first = second = 0.0
    for i, (sample, gain) in enumerate(zip(sound.tolist(), np.tan(np.pi * cutoffs / RATE).tolist())):
        middle = (first + gain * (sample - second)) / (1 + gain * (gain + 1 / resonance))
        low = second + gain * middle
        first, second = 2 * middle - first, 2 * low - second
        out[i] = middle if band else low
    return out


def coloured(loop, response):
    """Shapes a loop's spectrum by `response(frequencies)`, which leaves it without a seam."""
    return np.fft.irfft(np.fft.rfft(loop) * response(np.fft.rfftfreq(len(loop), 1 / RATE)), len(loop))


def hump(frequencies, middle, octaves):
    return np.exp(-(np.log2(np.maximum(frequencies, 1) / middle) / octaves) ** 2)


def mixed(*parts):
    """Each part is a sound, or a pair of its starting time and a sound."""
    placed = [part if isinstance(part, tuple) else (0, part) for part in parts]
    out = np.zeros(max(count(at) + len(sound) for at, sound in placed))
    for at, sound in placed:
        out[count(at):count(at) + len(sound)] += sound
    return out


def room(sound, seconds=0.5, amount=0.2):
    """With the echo of a room; longer by `seconds`."""
    response = filtered(noise(seconds) * decay(seconds, seconds / 6), "bandpass", (300, 6000))
    return mixed(sound, (0.012, amount * signal.fftconvolve(sound, response / np.linalg.norm(response))))


def levelled(sound, peak):
    return sound * (peak / np.abs(sound).max())


def save(path, sound, quality=4):
    """As Ogg Vorbis, the same bytes in every run."""
    file = CONTENT / path
    file.parent.mkdir(parents=True, exist_ok=True)
    samples = (np.clip(sound, -1, 1).T * 32767).astype("<i2").tobytes()
    subprocess.run(["oggenc", "--quiet", "--raw", f"--raw-chan={sound.ndim}", f"--raw-rate={RATE}", "--serial=1",
                    f"--quality={quality}", f"--output={file}", "-"], input=samples, check=True)
