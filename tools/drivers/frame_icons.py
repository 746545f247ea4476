#!/usr/bin/python3
"""Gives freshly rendered icons the interface's dark outline, and makes their files small."""

import sys
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[1] / "pictures"))
from drawing import *

OUTLINE_PIXELS = 5


def frame(file):
    icon = Image.open(file)
    if icon.mode != "RGBA":
        return
    distance = ndimage.distance_transform_edt(numpy.array(icon)[..., 3] < 128)
    outline = Image.new("RGBA", icon.size, NIGHT)
    outline.putalpha(Image.fromarray((255 * numpy.clip(OUTLINE_PIXELS + 0.5 - ndimage.gaussian_filter(distance, 0.6), 0, 1)).astype(numpy.uint8)))
    Image.alpha_composite(outline, icon).quantize(256, Image.Quantize.LIBIMAGEQUANT, dither=Image.Dither.NONE).save(file, optimize=True)


if __name__ == "__main__":
    for path in sorted((CONTENT / "Ui" / "Items").glob("*.png")):
        frame(path)
