"""What the picture scripts share: the theme's colours, SVG shapes and the way from SVG to a PNG under content/."""

import io
import json
import math
import pathlib
import subprocess
import sys

import numpy
from PIL import Image
from scipy import ndimage

sys.path.insert(0, str(pathlib.Path(__file__).resolve().parents[1]))
from theme import *

CONTENT = pathlib.Path(__file__).resolve().parents[2] / "content"

# Pictures have two pixels for each unit of the 1280 x 720 canvas, so they stay sharp on phones.
PIXELS_A_UNIT = 2


def mix(colour, other, weight):
    """The colour between two "#RRGGBB" colours."""
    pairs = [(int(colour[i:i + 2], 16), int(other[i:i + 2], 16)) for i in (1, 3, 5)]
    return "#" + "".join(f"{round(a + (b - a) * weight):02X}" for a, b in pairs)


def element(tag, inside="", **attributes):
    """An SVG element; stroke_width stands for stroke-width."""
    listed = " ".join(f'{name.replace("_", "-")}="{value}"' for name, value in attributes.items())
    return f"<{tag} {listed}>{inside}</{tag}>"


def rect(x, y, width, height, radius, fill, **more):
    return element("rect", x=x, y=y, width=width, height=height, rx=radius, fill=fill, **more)


def circle(x, y, radius, fill, **more):
    return element("circle", cx=x, cy=y, r=radius, fill=fill, **more)


def shape(path, fill=WHITE, rounding=0, **more):
    """A filled path, its corners rounded outwards."""
    return element("path", d=path, fill=fill, stroke=fill, stroke_width=2 * rounding, stroke_linejoin="round", **more)


def line(path, width, colour=WHITE, **more):
    return element("path", d=path, fill="none", stroke=colour, stroke_width=width, stroke_linecap="round",
                   stroke_linejoin="round", **more)


def star_path(x, y, outer, inner, points):
    corners = []
    for i in range(2 * points):
        radius = inner if i % 2 else outer
        angle = math.pi * i / points
        corners.append(f"{x + radius * math.sin(angle):.2f} {y - radius * math.cos(angle):.2f}")
    return "M" + " L".join(corners) + " Z"


def gradient(name, top, bottom):
    """A fill from top to bottom, used as url(#name)."""
    stops = element("stop", offset=0, stop_color=top) + element("stop", offset=1, stop_color=bottom)
    return element("linearGradient", stops, id=name, x1=0, y1=0, x2=0, y2=1)


def blurred(inside, radius):
    blur = element("feGaussianBlur", stdDeviation=radius)
    return (element("filter", blur, id="blur", x="-50%", y="-50%", width="200%", height="200%")
            + element("g", inside, filter="url(#blur)"))


def _bleed(pixels):
    """Gives clear pixels the colour of the nearest visible one, so that filtering draws no dark fringe."""
    clear = pixels[..., 3] == 0
    rows, columns = ndimage.distance_transform_edt(clear, return_distances=False, return_indices=True)
    pixels[..., :3] = pixels[rows, columns, :3]


def _with_rim(pixels, width):
    """Lays the picture over its own shape in the darkest colour, grown by `width` units all round."""
    distance = ndimage.distance_transform_edt(pixels[..., 3] < 128)
    rim = Image.new("RGBA", pixels.shape[1::-1], NIGHT)
    rim.putalpha(Image.fromarray((255 * numpy.clip(width * PIXELS_A_UNIT + 1 - distance, 0, 1)).astype(numpy.uint8)))
    return numpy.array(Image.alpha_composite(rim, Image.fromarray(pixels)))


def with_few_colours(image, count):
    is_opaque = image.getextrema()[3][0] == 255
    return image.convert("RGB").quantize(count, Image.MAXCOVERAGE, dither=Image.NONE) if is_opaque else image.quantize(count, Image.FASTOCTREE)


def render(width, height, body, pixels):
    """The drawing of that many units as an image of that many pixels."""
    svg = element("svg", body, xmlns="http://www.w3.org/2000/svg", viewBox=f"0 0 {width} {height}", width=pixels[0], height=pixels[1])
    png = subprocess.run(["rsvg-convert"], input=svg.encode(), stdout=subprocess.PIPE, check=True).stdout
    return Image.open(io.BytesIO(png)).convert("RGBA")


def save(path, width, height, body, border=None, rim=0, colours=None):
    """Writes content/PATH.png, and with a border (left, bottom, right, top) the nine-sliced sprite PATH beside it.

    Sizes are in canvas units. With a number of `colours` the file has no more than those, and is much smaller.
    """
    pixels = numpy.array(render(width, height, body, (width * PIXELS_A_UNIT, height * PIXELS_A_UNIT)))
    if rim:
        pixels = _with_rim(pixels, rim)
    _bleed(pixels)
    file = CONTENT / f"{path}.png"
    file.parent.mkdir(parents=True, exist_ok=True)
    image = Image.fromarray(pixels)
    (with_few_colours(image, colours) if colours else image).save(file, optimize=True)

    if border:
        sprite = {"type": "Sprite", "texture": f"{path}.png", "border": [side * PIXELS_A_UNIT for side in border],
                  "pixelsPerUnit": 100 * PIXELS_A_UNIT}
        file.with_suffix(".json").write_text(json.dumps(sprite) + "\n")
