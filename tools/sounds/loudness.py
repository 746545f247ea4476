#!/usr/bin/python3
"""Tells how a recording of the game rises and falls: its loudness over each five seconds, in decibels below full scale.

    ./play --unseen --race SINGLE_PLAYER --track City_Speedway --drive computer --step 0.02 --seed 1 --sound race.wav
    tools/sounds/loudness.py race.wav
"""

import sys

import numpy as np
from scipy.io import wavfile

SECONDS = 5


def decibels(amplitude):
    return 20 * np.log10(np.maximum(amplitude, 1e-5))


def loudness(rate, samples, seconds=SECONDS):
    size = int(rate * seconds)
    whole = samples[:len(samples) // size * size].astype(float)
    return decibels(np.sqrt(np.mean(whole.reshape(-1, size * whole.shape[1]) ** 2, axis=1)))


def main():
    for file in sys.argv[1:]:
        rate, samples = wavfile.read(file)
        levels = loudness(rate, samples)
        print(f"{file}: spread {levels.std():.1f} dB, from {levels.min():.0f} to {levels.max():.0f} dB, "
              f"peak {np.abs(samples).max():.2f}")
        print("  " + " ".join(f"{level:.0f}" for level in levels))


if __name__ == "__main__":
    main()
