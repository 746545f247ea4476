#!/usr/bin/python3
"""Makes a track's content from its source in sources/.

    tools/tracks/make.py City_Speedway     content/Tracks/City_Speedway/ and its materials; views along the lap
                                           in build/City_Speedway.jpg
    tools/tracks/make.py --pick-ups NAME   only the track's PickUps.json and DriftZones.glb, in a second
    tools/tracks/make.py shared            content/TrackKit/: pictures and models that all tracks use

A track's scene uses the template Layout.json. The collision tree is built from Colliders.json by the game's own code:
build the targets `collision_tree` and `vantor` first.
Needs python3-numpy, python3-scipy, python3-pil and libembree3-3.
"""

import importlib
import json
import subprocess
import sys
import tempfile
from functools import partial
from pathlib import Path

import numpy as np
from PIL import Image

import atlas
import crowd
import glb
import layout
import light
import outlook
import pickups
import surfaces
import tunnels
from climate import Climate
from model import Model
from props import alpine, desert, landmarks, nature, space, trackside
from roadway import Roadway
from stage import Stage
from terrain import PICTURE_SIZE, Terrain

ROOT = Path(__file__).resolve().parents[2]
CONTENT = ROOT / "content"
CHUNK = 160
ROAD_LIGHT_MAP, LAND_LIGHT_MAP = (192, 4096), 1024
LIGHT_MAP_UNIT = 0.5  # the value of a light map that leaves a colour as it is


def json_text(value, indent=""):
    """An object of a scene a line, unless it has children or several components."""
    compact = json.dumps(value, separators=(",", ":"))
    is_nested = isinstance(value, dict) and ("children" in value or len(value.get("components", ())) > 1)
    if not is_nested:
        return compact
    members = []
    for key, member in value.items():
        if key in ("children", "components") and member:
            lines = ",\n".join(f"{indent} {json_text(item, indent + ' ')}" for item in member)
            members.append(f'"{key}":[\n{lines}]')
        else:
            members.append(f'"{key}":{json_text(member)}')
    return "{" + ",".join(members) + "}"


def write_json(path, value):
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_text(json_text(value) + "\n")


def write_material(name, shader="Unlit", **properties):
    write_json(CONTENT / f"Materials/{name}.json", {"type": "Material", "shader": shader, "properties": properties})


def chunked(model):
    """Cuts a model into squares of the map, so that a camera can leave out what it doesn't see."""
    chunks = {}
    for material, mesh in model.meshes().items():
        squares = np.floor(mesh.corners().mean(axis=1)[:, ::2] / CHUNK).clip(-1, 1).astype(int)
        for square in np.unique(squares, axis=0):
            chunk = chunks.setdefault("Chunk_{}_{}".format(*square + 1), Model())
            chunk.put(material, mesh.only((squares == square).all(axis=1)))
    return dict(sorted(chunks.items()))


def build(track):
    """The track in memory: its stage, its light, and its lit models and pictures by file name."""
    roadway = Roadway(track)
    lap, terrain = roadway.lap, Terrain(track, roadway)
    stage = Stage(track, roadway, terrain)
    for tunnel in lap.source.tunnels:
        stage.put(tunnels.build(lap, tunnel), (0, 0, 0))
    stage.decorate(track.districts)
    land = terrain.drawn().add(terrain.surroundings(track.plain))
    models = {"Road": roadway.drawn(), "Land": land, "Scenery": stage.scenery}
    lighting = light.Lighting(track.climate, models.values(), stage.lamps, partial(tunnels.gloom, lap))
    for model in models.values():
        lighting.bake_vertices(model)
    road_light = lighting.bake_map(roadway.light_map_points(*ROAD_LIGHT_MAP)) * roadway.wear(*ROAD_LIGHT_MAP)
    land_light = lighting.bake_map(terrain.light_map_points(LAND_LIGHT_MAP), terrain.normals(LAND_LIGHT_MAP))
    land = terrain.picture() * np.asarray(surfaces.to_image(land_light).resize((PICTURE_SIZE,) * 2)) / 255
    pictures = {"RoadLight": surfaces.to_image(road_light * LIGHT_MAP_UNIT), "Land": surfaces.to_image(land)}
    return stage, lighting, models, pictures


def photograph(scene, size):
    """Lets the game draw a scene."""
    with tempfile.NamedTemporaryFile(
        dir=CONTENT / "Scenes", suffix=".json"
    ) as file, tempfile.TemporaryDirectory() as data:
        write_json(Path(file.name), scene)
        options = ["--offscreen", size, "--scene", Path(file.name).stem, "--step", "0.02", "--frames", "2"]
        subprocess.run([ROOT / "build/vantor", *options, "--data", data, "--picture", f"{data}/shot.png"], check=True)
        return Image.open(f"{data}/shot.png").convert("RGB")


def take_pictures(track, stage, models):
    """The postcard that menus show, and for whoever builds the track a sheet of views along its lap."""
    run, lap, side = track.camera_runs[0], stage.lap, 5
    postcard = layout.looks_scene(track, stage, models, [(run.move[0], run.look[0], (0, 0, 1, 1))])
    photograph(postcard, "1280x720").reduce(2).save(CONTENT / f"Tracks/{track.name}/Postcard.jpg", quality=90)
    views = [
        (
            lap.point(metres - 6, 0, 2.6),
            lap.point(metres + 12, 0, 2),
            np.array([cell % side, side - 1 - cell // side, 1, 1]) / side,
        )
        for cell, metres in enumerate(np.linspace(-30, lap.length - 30, side * side, endpoint=False))
    ]
    photograph(layout.looks_scene(track, stage, models, views), "2400x1350").save(ROOT / f"build/{track.name}.jpg")


def write_sky(track, folder):
    climate = track.climate
    colours = {"_Zenith": climate.zenith, "_Horizon": climate.haze, "_Ground": climate.haze}
    write_material(f"{track.name}/Sky", "Sky", **colours)
    glb.write(folder / "Sky.glb", {"Sky": track.sky(np.random.default_rng(3))})
    write_json(folder / "Sky.json", outlook.sky(track))
    write_json(folder / "Weather.json", outlook.weather(track))


def write_light_data(track, lap, lighting, folder):
    asset, factors = outlook.light_data(track, lap, lighting)
    write_json(folder / "LightData.json", asset)
    surfaces.to_image(factors * LIGHT_MAP_UNIT).save(folder / "KartLight.png", optimize=True)


def read_source(name):
    return importlib.import_module(f"sources.{name.lower()}").TRACK


def make_pick_ups(name):
    track = read_source(name)
    roadway, folder = Roadway(track), CONTENT / "Tracks" / name
    write_json(folder / "PickUps.json", pickups.describe(track, roadway.roads))
    glb.write(folder / "DriftZones.glb", pickups.drift_zones(roadway.lap))


def make_track(name):
    track = read_source(name)
    stage, lighting, models, pictures = build(track)
    roadway, folder, chunks = stage.roadway, CONTENT / "Tracks" / name, {}
    for file, model in models.items():
        pieces = chunked(model)
        glb.write(folder / f"{file}.glb", pieces)
        chunks |= {f"{file}/{piece}": model for piece, model in pieces.items()}
    for mover in stage.movers:
        glb.write(folder / f"{mover.name}.glb", {mover.name: mover.model})
    if track.sky:
        write_sky(track, folder)
    if stage.lamps:
        write_light_data(track, roadway.lap, lighting, folder)
    pictures["RoadLight"].save(folder / "RoadLight.png", optimize=True)
    pictures["Land"].save(folder / "Land.jpg", quality=85)

    write_material(f"{name}/Land", _MainTex=f"Tracks/{name}/Land.jpg")
    for material in models["Road"].meshes():
        owner, surface = material.split("/")
        if owner == name:
            picture = {} if surface == "Paint" else {"_MainTex": f"TrackKit/Textures/{surface}.jpg"}
            write_material(material, **picture, _LightMap=f"Tracks/{name}/RoadLight.png")

    ground = roadway.ground_colliders()
    glb.write(folder / "Collision.glb", ground | {"Walls": roadway.wall_collider()})
    write_json(folder / "Colliders.json", layout.colliders(track, roadway.lap, ground))
    write_json(folder / "Layout.json", layout.describe(track, stage, models, chunks))
    make_pick_ups(name)
    subprocess.run([ROOT / "build/collision_tree", name], check=True)
    take_pictures(track, stage, models)


def make_shared():
    textures = CONTENT / "TrackKit/Textures"
    textures.mkdir(parents=True, exist_ok=True)
    for name, picture in surfaces.ground_pictures().items():
        picture.save(textures / f"{name}.jpg", quality=92, subsampling=0)
    surfaces.boost_picture().save(textures / "Boost.png")
    surfaces.flame_picture().save(textures / "Fire.png")
    surfaces.aurora_picture().save(textures / "Aurora.jpg", quality=92)
    for sheet in atlas.SHEETS:
        atlas.picture(sheet).save(textures / f"{sheet}.png", optimize=True)
    crowd.picture().save(textures / "Crowd.png", optimize=True)
    atlas.start_lights_picture().save(textures / "StartLights.png")
    models = {
        "Clouds": nature.clouds(np.random.default_rng(3)),
        "StartLights": trackside.start_lights(),
        "Billboard": trackside.advertisement(),
        "BillboardPattern": trackside.advertisement_pattern(),
        "BillboardFace": trackside.advertisement_face(),
        "BeachBall": landmarks.beach_ball(),
        "ForkLift": landmarks.fork_lift(),
        "SkyDome": Model().ball((0, 0, 0), 1, (1, 1, 1), sides=24, rings=24, glow=1),
        "Fire": desert.flames(),
        "PadPlate": space.pad_plate(),
    }
    props = {
        "Crate": desert.crate(),
        "Pumpkin": desert.pumpkin(),
        "MineCart": desert.mine_cart(),
        "Snowman": alpine.snowman(),
        "Snowball": alpine.snowball(),
        "AlienEgg": space.alien_egg(),
    }
    # This material takes the light of a track's tunnels and lamps.
    models |= {name: Model().put("Track/Prop", *prop.meshes().values()) for name, prop in props.items()}
    for name, model in models.items():
        glb.write(CONTENT / f"TrackKit/{name}.glb", {name: light.bake_alone(model, Climate())})


if __name__ == "__main__":
    if len(sys.argv) < 2:
        sys.exit(__doc__)
    make, names = (make_pick_ups, sys.argv[2:]) if sys.argv[1] == "--pick-ups" else (make_track, sys.argv[1:])
    for name in names:
        make_shared() if name == "shared" else make(name)
