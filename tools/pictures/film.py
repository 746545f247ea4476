"""The way from a row of pictures to a film under content/."""

import subprocess

from drawing import CONTENT

FRAMES_A_SECOND = 30


def _planes(frame):
    """As video has them: luma from 16 to 235, and colour at half the size."""
    luma, *colours = frame.convert("RGB").convert("YCbCr").split()
    return (luma.point(lambda value: round(16 + value * 219 / 255)).tobytes()
            + b"".join(plane.reduce(2).point(lambda value: round(128 + (value - 128) * 224 / 255)).tobytes()
                       for plane in colours))


def save_film(path, seconds, frame_at, quality):
    """Writes content/PATH.ogv from the pictures that `frame_at` gives for each moment. `quality` runs from 0 to 10."""
    frames = [frame_at(index / FRAMES_A_SECOND) for index in range(round(seconds * FRAMES_A_SECOND))]
    header = f"YUV4MPEG2 W{frames[0].width} H{frames[0].height} F{FRAMES_A_SECOND}:1 Ip A1:1 C420jpeg\n"
    file = CONTENT / f"{path}.ogv"
    file.parent.mkdir(exist_ok=True)
    subprocess.run(["theora_encoder_example", f"--video-quality={quality}", f"--output={file}", "-"], check=True,
                   input=header.encode() + b"".join(b"FRAME\n" + _planes(frame) for frame in frames), stderr=subprocess.DEVNULL)
