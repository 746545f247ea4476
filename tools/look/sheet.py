#!/usr/bin/python3
"""Lays pictures that differ side by side: sheet.py OLD_FOLDER NEW_FOLDER SHEET.jpg"""
import pathlib
import sys

from PIL import Image, ImageDraw

WIDTH = 640
CAPTION = 18
ROWS = 40


def shrunk(file):
    if not file.exists():
        return Image.new("RGB", (WIDTH, WIDTH * 9 // 16), "#333")
    picture = Image.open(file).convert("RGB")
    return picture.resize((WIDTH, picture.height * WIDTH // picture.width))


def main(old, new, sheet):
    names = sorted(file.name for file in new.glob("*.png")
                   if not (old / file.name).exists() or (old / file.name).read_bytes() != file.read_bytes())
    print("\n".join(name.removesuffix(".png") for name in names) or "No screen looks different.")
    rows = [(name, shrunk(old / name), shrunk(new / name)) for name in names[:ROWS]]
    if not rows:
        return
    whole = Image.new("RGB", (2 * WIDTH, sum(after.height + CAPTION for _, _, after in rows)), "white")
    y = 0
    for name, before, after in rows:
        ImageDraw.Draw(whole).text((4, y + 3), name, fill="black")
        whole.paste(before, (0, y + CAPTION))
        whole.paste(after, (WIDTH, y + CAPTION))
        y += CAPTION + after.height
    whole.save(sheet, quality=88)
    print(f"{len(rows)} of {len(names)} are on {sheet}")


if __name__ == "__main__":
    main(pathlib.Path(sys.argv[1]), pathlib.Path(sys.argv[2]), pathlib.Path(sys.argv[3]))
