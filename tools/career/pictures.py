#!/usr/bin/python3
"""Draws the cups' lands, cards and trophies into content/Career/Pictures: `tools/career/pictures.py [City ...]`.

The roads follow the nodes in cups.py, so this must run again when one of those has moved. It needs what
tools/tracks/make.py needs.
"""

import pathlib
import sys

sys.path.append(str(pathlib.Path(__file__).resolve().parents[1] / "tracks"))

import numpy as np
from PIL import Image, ImageFilter

import light
from climate import Climate
from cups import CUPS
from land import WIDTH, Land
from make import FOLDER
from model import UP, Model, smoothstep
from palette import *
from props import alpine, buildings, desert, landmarks, nature, space, trackside
from sources import aurora_peak, moon_base, sunset_canyon
from surfaces import to_image
from view import View

FRONT = (-35, 35)
CARD, TROPHY = (340, 440), (176, 208)


def several(make, land, count=8):
    return [make(land.random) for _ in range(count)]


def city(cup):
    """From the beach through the village and the funfair into the town."""
    land = Land(cup, Climate(), GRASS)
    land.mottle(mix(GRASS, LIME, 0.8), 90)
    land.mottle(mix(GRASS, LEAF, 0.7), 40, 0.35)
    downtown = 1210 - land.y + land.noise(120) * 30
    land.paint(downtown - 6, STONE)
    land.paint(downtown, PAVING)
    fair = land.blob(-130, 1060, 135)
    land.paint(fair, SAND)
    sea = np.minimum(land.y - 20 - np.maximum(land.x + 120, 0) * 0.5 + land.noise(110) * 22, land.blob(420, 430, 330))
    land.paint(sea - 62, SAND)
    land.flood(np.minimum.reduce([sea, land.blob(-330, 790, 92),
                                  land.stream(26, (220, 470), (20, 540), (-130, 670), (-330, 790))]),
               WATER, GRAVEL * 0.85, SAND)
    land.pave(ASPHALT, RED, WOOD)

    wheel = landmarks.big_wheel_frame().add(landmarks.big_wheel(), UP * landmarks.WHEEL_HUB)
    mill = landmarks.windmill().add(landmarks.windmill_sails(), landmarks.WINDMILL_HUB, roll=20)
    land.put(wheel, -110, 1010, 15, 0.8)
    land.put(landmarks.circus_tent(CORAL), -255, 1105, scale=0.85)
    land.put(landmarks.circus_tent(TEAL), -45, 935, scale=0.6)
    land.put(landmarks.ice_cream(), 5, 1120, scale=0.8)
    land.put(landmarks.rubber_duck(), -345, 785, -50, 1.05)
    land.put(mill, -300, 250, -20, 1.15)
    land.put(landmarks.lighthouse(), 130, 340, scale=0.85)
    land.put(landmarks.sand_castle(), 60, 150, 10, 0.5)
    land.put(landmarks.sailing_boat(CORAL), 150, 50, 20)
    land.put(landmarks.sailing_boat(YELLOW), 30, 520, -30, 0.7)
    land.put(landmarks.cargo_ship(land.random), 430, 330, 30)
    land.put(buildings.clock_tower(), -60, 1400, 25, 0.9)
    land.put(landmarks.fountain(), -50, 1290, scale=1.2)
    land.put(landmarks.donut(), -520, 1300, -15, 1.2)
    land.put(trackside.gantry(7), -505, 125, -20, 0.9)
    land.put(landmarks.hot_air_balloon((CORAL, WHITE)), -590, 930, height=14)

    land.scatter([landmarks.parasol(colour) for colour in BRIGHTS[:4]], 22, sea - 55)
    land.scatter([nature.palm()], 20, sea - 90)
    land.scatter([landmarks.stall(colour) for colour in BRIGHTS], 8, fair, yaws=FRONT)
    land.scatter([buildings.tower(land.random, storeys) for storeys in (5, 7, 9)], 12, 1430 - land.y, (0.6, 0.7), FRONT)
    land.scatter(several(buildings.city_house, land), 20, downtown + 30, (0.65, 0.75), FRONT)
    land.scatter(several(buildings.town_house, land), 40, downtown + 10, (0.75, 0.85), FRONT)
    land.scatter(several(buildings.cottage, land), 34, np.maximum(-downtown, 90 - sea), (0.85, 1), FRONT)
    trees = [nature.tree(), nature.tree(), nature.tree(LIME), nature.tree(PINK), nature.pine()]
    land.scatter(trees, 230, np.maximum(60 - sea, land.noise(90) * 100 - 20))
    land.scatter([nature.bush(blossom) for blossom in (None, PINK, YELLOW, WHITE)], 170, 55 - sea)
    return land, (-150, 1090)


def canyon(cup):
    """From the gold town over the river, past the giant's bones, up to the mesas."""
    land = Land(cup, sunset_canyon.TRACK.climate, DUNE)
    land.mottle(mix(DUNE, ORANGE, 0.6), 130)
    land.mottle(SAND, 50, 0.4)
    land.paint(1150 - land.y + land.noise(120) * 80, RUST, opacity=0.35)
    river = land.stream(30, (-780, 800), (-560, 730), (-370, 660), (-170, 590), (30, 690), (240, 720), (780, 560), (800, 560))
    land.paint(river - 42, mix(LIME, DUNE, 0.45))
    land.flood(river, mix(TEAL, WATER, 0.4), RUST * 0.8, SAND)
    land.pave(CLAY, TEAL, WOOD)

    for sign, x, y, yaw in [("SALOON", -300, 270, 8), ("BANK", -190, 275, -6), ("DRY GULCH", -75, 240, -14),
                            ("SHERIFF", -375, 1350, -18)]:
        land.put(desert.store(land.random, sign), x, y, yaw, 1.1)
    land.put(desert.water_tower(), 40, 250)
    land.put(desert.wind_pump().add(desert.wind_wheel(), (0, 16, -1)), -560, 130, 20, 1.2)
    land.put(desert.wagon(), -260, 75, 20, 1.4)
    land.put(desert.skull(6), -165, 925, 50, 0.7)
    for rib in range(4):
        land.put(desert.rib_pair(6, 15), -85 + 21 * rib - 40, 1000 + 12 * rib, 50, 0.7 - 0.1 * rib)
    land.put(desert.mesa(land.random, 15, 19), -350, 1125)
    land.put(desert.mine_mouth(4), -350, 1050, scale=0.9)
    land.put(desert.rock_arch(land.random, 7), 70, 1270, -15, 0.8)
    land.put(desert.derrick(), -590, 470)

    land.scatter([desert.gold_heap(land.random), desert.mine_cart(), desert.crate()], 9, land.disc(-340, 1020, 90),
                 (1.3, 1.8))
    mesas = [desert.mesa(land.random, radius, height) for radius, height in [(9, 16), (12, 22), (8, 24), (14, 15)]]
    land.scatter(mesas, 20, 1180 - land.y)
    land.scatter(mesas, 12, 470 - np.abs(land.x + 200))
    land.scatter(several(desert.hoodoo, land), 45, 450 - land.y, (0.8, 1.2))
    land.scatter([nature.palm()], 26, river - 60)
    land.scatter(several(desert.cactus, land), 150, scale=(0.9, 1.4))
    land.scatter([desert.prickly_pear(), nature.boulder(land.random, RUST, DUNE), nature.boulder(land.random, CLAY)], 170,
                 scale=(0.6, 1.4))
    return land, (-220, 1010)


def aurora(cup):
    """From the lit village round the frozen lake, and under the ski lift to the summit."""
    land = Land(cup, aurora_peak.TRACK.climate, SNOW)
    land.mottle(mix(SNOW, ICE, 0.35), 110)
    # The northern lights lie on the snow.
    veil = np.sin((land.y - 0.45 * land.x + land.noise(200) * 90) / 75)
    land.paint((0.55 - veil) * 100, rgb("#7DFFD2"), 45, 0.5)
    land.paint((0.65 + veil) * 100, rgb("#E2B4FF"), 40, 0.4)
    lake = np.minimum(land.blob(-110, 600, 105), land.stream(24, (-110, 600), (-300, 560), (-420, 480), (-600, 440),
                                                             (-780, 500), (-800, 500)))
    land.flood(lake, ICE, SLATE, WHITE)
    land.pave(mix(SLATE, CONCRETE, 0.25), RED, WOOD)

    land.put(alpine.festive_fir(), -250, 275, scale=2.1)
    land.put(alpine.igloo(), -375, 880, -30, 2)
    land.put(alpine.snowman(), -300, 850, scale=3.4)
    for x, y, yaw in [(-140, 585, 20), (-105, 570, -10), (-75, 605, -35), (-120, 630, 0)]:
        land.put(alpine.penguin(), x, y, yaw, 2.2)
    land.put(alpine.peak(land.random, 22, 46), -30, 1480)
    land.put(alpine.peak(land.random, 16, 32), -370, 1240)
    land.scenery.add(alpine.ski_lift(land.view.on_ground(*np.array([(-420, -300, -190), (1000, 1050, 1110)]))))
    for x, y in [(-385, 215), (-200, 135), (-15, 165), (-170, 465), (-445, 600), (-130, 830), (-25, 1050), (-250, 1345)]:
        land.put(alpine.street_lamp(), x, y, scale=1.3)

    land.scatter(several(alpine.chalet, land), 24, land.y - 430, (0.9, 1.1), FRONT)
    land.scatter(several(alpine.chalet, land), 6, np.abs(land.y - 850) - 300, (0.9, 1.1), FRONT)
    land.scatter([alpine.peak(land.random, radius, radius * 2) for radius in (11, 14, 18)], 22, 1150 - land.y)
    land.scatter([nature.crystals(land.random, colour, 9) for colour in (NEON, VIOLET)], 22, 700 - land.y, (1.3, 2))
    land.scatter([alpine.fir(), alpine.fir(4)], 380, land.noise(90) * 100 - 35, (0.8, 1.3))
    land.scatter([alpine.snowman(), nature.boulder(land.random, SLATE, SNOW), alpine.snowball()], 50, scale=(1, 1.6))
    return land, (-290, 240)


def crater(radius):
    profile = np.array([(1.25, 0), (1.02, 0.2), (0.9, 0.21), (0.68, 0.02), (0, 0.02)]) * radius
    return Model().lathe(profile, None, sides=16, bands=(REGOLITH, mix(REGOLITH, WHITE, 0.3), *[REGOLITH * 0.78] * 2))


def moon(cup):
    """From the base over the plasma and through the aliens' wood to the launch pad."""
    land = Land(cup, moon_base.TRACK.climate, REGOLITH * 0.92)
    land.mottle(mix(REGOLITH, VIOLET, 0.55), 130)
    land.mottle(mix(REGOLITH, WHITE, 0.2), 36, 0.3)
    wood = np.minimum(land.blob(-200, 1100, 190), land.blob(-520, 820, 130))
    land.paint(wood, mix(VIOLET, NAVY, 0.55), opacity=0.75)
    plasma = np.minimum(land.blob(-40, 590, 105), land.stream(25, (-40, 590), (-250, 690), (-430, 730), (-600, 700),
                                                              (-780, 760), (-800, 760)))
    land.flood(plasma, rgb("#F04CE0"), NAVY, mix(VIOLET, PINK, 0.4))
    land.pave(NAVY, TEAL, STEEL)

    land.put(space.dome(11, TEAL), -130, 275)
    land.put(space.dome(14, CORAL), -400, 170)
    land.put(space.dome(8, YELLOW), 130, 110)
    for x, y in [(-545, 230), (150, 440)]:
        land.put(space.mast().add(space.dish(), UP * 11, 20), x, y, scale=1.2)
    land.put(space.rocket(CORAL), -400, 1380, scale=1.15)
    land.put(space.rocket(SKY), 70, 1290, scale=0.7)
    land.put(space.saucer(), -190, 1085, scale=1.25, height=17)
    land.put(space.hoop(8, NEON), -45, 575, 25, height=6)
    land.put(space.hoop(8, PINK), -25, 600, 25, height=6)

    base = land.y - 420
    land.scatter(several(space.habitat, land), 12, base, yaws=FRONT)
    land.scatter([space.solar_panel()], 22, base, yaws=(10, 10))
    land.scatter(several(space.toadstool, land), 60, wood, (0.9, 1.7))
    land.scatter([space.alien_egg()], 25, wood, (1.3, 2))
    land.scatter([crater(radius) for radius in (3, 4, 6, 9)], 70, -wood)
    land.scatter([space.beacon(colour) for colour in (NEON, CORAL)], 26, land.road - 40)
    land.scatter([nature.crystals(land.random, colour, 7) for colour in (NEON, PINK, LIME)], 60, 400 - land.y, (1.1, 2.2))
    land.scatter([nature.boulder(land.random, REGOLITH * 0.8, REGOLITH)], 130, scale=(0.5, 1.3))
    return land, (-430, 1455)


def trophy(cup):
    """The golden cup with something of its land in it."""
    random = np.random.default_rng(2)
    emblem, scale, foot = {
        "City": (landmarks.rubber_duck(), 0.42, 14.2), "Canyon": (desert.cactus(random), 0.95, 12.5),
        "Aurora": (alpine.penguin(), 2.4, 13.2), "Moon": (space.rocket(CORAL), 0.19, 12),
    }[cup.name]
    model = trackside.trophy().add(emblem, UP * foot, -25, scale=scale)
    colours, cover = View(TROPHY, 14, 9.2).draw(light.bake_alone(model, Climate()), lift=14)
    picture = Image.fromarray((np.dstack([colours / np.maximum(cover, 0.01), cover]) * 255).astype("u1"))
    rim = Image.new("RGBA", TROPHY, "#0E1033")
    rim.putalpha(picture.getchannel("A").filter(ImageFilter.GaussianBlur(2.2)).point(lambda alpha: min(alpha * 7, 255)))
    return Image.alpha_composite(rim, picture)


def stripe(distances):
    """The line down the middle of the roads, from the distances to its own middle, of which 1 is the band's edge."""
    colours = np.broadcast_to(mix(YELLOW, WHITE, 0.3), (*distances.shape, 3))
    return Image.fromarray((np.dstack([colours, smoothstep(0.5, 0.38, distances)]) * 255).astype("u1"))


def main(names):
    folder = FOLDER / "Pictures"
    folder.mkdir(exist_ok=True)
    across, along = np.meshgrid(*[np.linspace(-1, 1, 40)] * 2)
    stripe(np.abs(across)).save(folder / "Line.png")
    stripe(np.hypot(across, along)).save(folder / "Corner.png")
    for cup, lay_out in zip(CUPS, [city, canyon, aurora, moon]):
        if names and cup.name not in names:
            continue
        land, (x, y) = lay_out(cup)
        picture = to_image(land.picture())
        picture.save(folder / f"{cup.name}Land.jpg", quality=80, optimize=True)
        corner = np.array([x + WIDTH // 2, picture.height - y]) - np.array(CARD) // 2
        picture.crop((*corner, *(corner + CARD))).save(folder / f"{cup.name}Card.jpg", quality=85)
        trophy(cup).save(folder / f"{cup.name}Trophy.png", optimize=True)


if __name__ == "__main__":
    main(sys.argv[1:])
