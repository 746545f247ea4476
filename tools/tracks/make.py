#!/usr/bin/python3
"""Makes a track's content from its source in sources/.

    tools/tracks/make.py City_Speedway     content/Tracks/City_Speedway/ and its materials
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
from pathlib import Path

import numpy as np
from PIL import Image

import atlas
import crowd
import glb
import layout
import light
import pickups
import surfaces
from model import Model
from props import landmarks, nature, trackside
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


def write_material(name, **properties):
    write_json(CONTENT / f"Materials/{name}.json", {"type": "Material", "shader": "Unlit", "properties": properties})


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
    """The track in memory: its roadway, its stage, and its lit models and pictures by file name."""
    roadway = Roadway(track)
    terrain = Terrain(track, roadway)
    stage = Stage(track, roadway, terrain)
    stage.decorate(track.districts)
    models = {"Road": roadway.drawn(), "Land": terrain.drawn().add(terrain.surroundings()), "Scenery": stage.scenery}
    tracer = light.Tracer(models.values())
    for model in models.values():
        light.bake_vertices(model, tracer)
    road_light = light.bake_map(tracer, roadway.light_map_points(*ROAD_LIGHT_MAP)) * roadway.wear(*ROAD_LIGHT_MAP)
    land_light = surfaces.to_image(light.bake_map(tracer, terrain.light_map_points(LAND_LIGHT_MAP)))
    land = terrain.picture() * np.asarray(land_light.resize((PICTURE_SIZE,) * 2)) / 255
    pictures = {"RoadLight": surfaces.to_image(road_light * LIGHT_MAP_UNIT), "Land": surfaces.to_image(land)}
    return roadway, stage, models, pictures


def take_postcard(scene, path):
    """Lets the game draw the picture that menus show of a track."""
    scene_file = CONTENT / "Scenes/Postcard.json"
    write_json(scene_file, scene)
    try:
        with tempfile.TemporaryDirectory() as scratch:
            picture = f"{scratch}/picture.png"
            options = ["--offscreen", "1280x720", "--scene", scene_file.stem, "--step", "0.02", "--frames", "2"]
            subprocess.run([ROOT / "build/vantor", *options, "--data", scratch, "--picture", picture], check=True)
            Image.open(picture).convert("RGB").reduce(2).save(path, quality=90)
    finally:
        scene_file.unlink()


def read_source(name):
    return importlib.import_module(f"sources.{name.lower()}").TRACK


def make_pick_ups(name):
    track = read_source(name)
    roadway, folder = Roadway(track), CONTENT / "Tracks" / name
    write_json(folder / "PickUps.json", pickups.describe(track, roadway.roads))
    glb.write(folder / "DriftZones.glb", pickups.drift_zones(roadway.lap))


def make_track(name):
    track = read_source(name)
    roadway, stage, models, pictures = build(track)
    folder = CONTENT / "Tracks" / name
    for file, model in models.items():
        glb.write(folder / f"{file}.glb", chunked(model))
    for file, model, *_ in stage.movers:
        glb.write(folder / f"{file}.glb", {file: model})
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
    write_json(folder / "Colliders.json", layout.colliders(track, ground))
    write_json(folder / "Layout.json", layout.describe(track, stage, models))
    make_pick_ups(name)
    subprocess.run([ROOT / "build/collision_tree", name], check=True)
    take_postcard(layout.postcard_scene(track, stage, models), folder / "Postcard.jpg")


def make_shared():
    textures = CONTENT / "TrackKit/Textures"
    textures.mkdir(parents=True, exist_ok=True)
    for name, picture in surfaces.ground_pictures().items():
        picture.save(textures / f"{name}.jpg", quality=92, subsampling=0)
    surfaces.boost_picture().save(textures / "Boost.png")
    atlas.picture().save(textures / "Pictures.png", optimize=True)
    crowd.picture().save(textures / "Crowd.png", optimize=True)
    atlas.start_lights_picture().save(textures / "StartLights.png")
    models = {
        "Clouds": nature.clouds(np.random.default_rng(3)),
        "StartLights": trackside.start_lights(),
        "BeachBall": landmarks.beach_ball(),
        "ForkLift": landmarks.fork_lift(),
    }
    for name, model in models.items():
        glb.write(CONTENT / f"TrackKit/{name}.glb", {name: light.bake_vertices(model)})


if __name__ == "__main__":
    if len(sys.argv) < 2:
        sys.exit(__doc__)
    make, names = (make_pick_ups, sys.argv[2:]) if sys.argv[1] == "--pick-ups" else (make_track, sys.argv[1:])
    for name in names:
        make_shared() if name == "shared" else make(name)
