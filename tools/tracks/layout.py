"""Describes everything of a track that the rules use, as a template for its scene."""

import numpy as np
from scipy.ndimage import gaussian_filter1d

import gadgets
import outlook
from objects import component, numbers, pose, scene_object, spline
from roadway import GRID_PLACES, PAD_SIZE
from source import LEFT, RIGHT, WATER_LEVEL

SPLINE_STEP = 5
LINE_POINTS = 200
ROAD_SURFACES = ("Asphalt", "Plastic", "Ice", "Water", "Oil")  # those that a lap may lead over
RUN_UP = 60  # metres that a kart needs from standing to clear a jump


def _road_spline(road):
    metres = np.linspace(0, road.length, round(road.length / SPLINE_STEP), endpoint=not road.closed)
    shape = {"normals": numbers(road.normal(metres)), "sizes": numbers(2 * road.half_width(metres), 1)}
    return spline(road.point(metres), road.closed, **shape)


def _racing_line(lap, reach):
    """Wide before a bend and tight within it. Drivers' lanes are multiples of its distance from the middle, so it
    keeps away from there: else they would all drive in one file."""
    fractions = np.arange(LINE_POINTS) / LINE_POINTS
    metres = lap.metres_at(fractions)

    def side_at(place):
        bend = next((bend for bend in lap.bends if place < bend.end), lap.bends[0])
        return bend.turn if bend.start < place < bend.end else -0.8 * bend.turn

    lean = gaussian_filter1d(np.array([side_at(place) for place in metres], float), 2.5, mode="wrap")
    points = lap.point(metres, lean * reach * lap.half_width(metres))
    return component(
        "AIPathDef", points=[{"position": numbers(point), "t": round(t, 4)} for point, t in zip(points, fractions)]
    )


def _checkpoints(lap, places):
    def checkpoint(index, metres):
        width = 2 * max(lap.edge(metres, RIGHT), -lap.edge(metres, LEFT)) + 2
        # Its near side lies on the place, so that a lap ends at the painted line. It is tall, since a fast kart
        # that flew over it from a jump would lose its lap.
        box = component("BoxCollider", center=[0, 18, 2], size=numbers([width, 40, 4]), trigger=True)
        return scene_object(f"Checkpoint{index}", box, layer="triggers", tag="checkpoint", **pose(lap, metres))

    return scene_object(
        "Checkpoints", component("CheckpointManager"), children=[checkpoint(*entry) for entry in enumerate(places)]
    )


def _grid(lap):
    places = [scene_object(f"Place{index + 1}", **pose(lap, *place, 0.05)) for index, place in enumerate(GRID_PLACES)]
    return scene_object("SpawnPoints", component("SpawnManager"), children=places)


def _marked_bends(lap):
    bends = []
    for index, bend in enumerate(bend for bend in lap.bends if bend.marked):
        ends = [scene_object("Entry", **pose(lap, bend.start)), scene_object("Exit", **pose(lap, bend.end))]
        bends.append(scene_object(f"Bend{index + 1}", children=ends))
    return scene_object("MarkedBends", children=bends)


def _shortcut(name, road, lap):
    start, end = numbers(lap.fraction(lap.locate(road.point([0, road.length]))[0]), 4)
    rules = component("ShortcutDef", sampler=".", startPercent=start, endPercent=end)
    return scene_object(name, _road_spline(road), rules)


def _pads(roads):
    pads = [(road, pad) for road in roads for pad in road.source.pads]
    size = {"BoxCollider.size": [PAD_SIZE[0], 2.5, PAD_SIZE[1]]}
    children = [
        scene_object(f"Pad{index + 1}", use="TrackKit/BoostPad", set=size, **pose(road, *pad))
        for index, (road, pad) in enumerate(pads)
    ]
    return scene_object("BoostPads", children=children)


def _camera_run(name, run):
    splines = [scene_object("Move", spline(run.move)), scene_object("Look", spline(run.look))]
    return scene_object(name, component("CameraPathHelper", moveSpline="Move", lookSpline="Look"), children=splines)


def _drive_zone(lap):
    points = lap.point(lap.stations(5))
    low, high = points.min(axis=0) - (30, 0, 30), points.max(axis=0) + 30
    low[1] = min(low[1] + WATER_LEVEL, WATER_LEVEL, *(jump.floor for jump in lap.source.jumps)) - 1
    return scene_object("DriveZone", position=numbers((low + high) / 2), scale=numbers((high - low) / 2))


def colliders(track, lap, surfaces):
    """A template of their own, from which the collision tree is built."""
    folder = f"Tracks/{track.name}"

    tables = {f"Turntable{number}": table for number, table in enumerate(lap.source.turntables, 1)}

    def ground(guid, surface):
        mesh = f"{folder}/Collision.glb#{surface}"
        marker = component("MeshColliderGUID", guid=guid, collisionMesh=mesh)
        data = component("SurfaceData", surfaceDef=f"Surfaces/{surface}", isRoad=surface in ROAD_SURFACES)
        details = {"layer": "ground"}
        if table := tables.get(surface):
            # A disc is the same however it is turned: its triangles stand still, and only the axle moves the karts.
            data |= {"surfaceDef": "Surfaces/Plastic", "isRoad": True, "isDynamic": True, "dynamicRoot": "Axle"}
            turning = component("RotateController", axis=[0, 1, 0], rotateSpeed=table.speed)
            details["children"] = [
                scene_object("Axle", turning, position=numbers(lap.point(table.metres, table.across)))
            ]
        return scene_object(surface, component("MeshCollider", mesh=mesh), marker, data, **details)

    walls = scene_object("Walls", component("MeshCollider", mesh=f"{folder}/Collision.glb#Walls"), layer="wall")
    return scene_object("Colliders", children=[ground(*entry) for entry in enumerate(surfaces, 1)] + [walls])


def _sound_areas(lap):
    sounds = [(start, end, "Crowd", 0.8, volume, round(1 - volume, 2)) for start, end, volume in lap.source.cheers]
    sounds += [(start, end, f"Places/{loop}", 1.5, volume, 0.4) for start, end, loop, volume in lap.source.places]
    areas = []
    for start, end, clip, fade, volume, music in sounds:
        start, end = numbers(lap.fraction(lap.wrap([start, end])), 4)
        sound = {"ambientSoundClip": f"Sounds/{clip}.ogg", "volumeLerpTime": fade}
        loudness = {"ambientSoundVolume": volume, "musicVolumeMultiplier": music}
        areas.append({"start": start, "end": end} | sound | loudness)
    return component("AmbientSoundAreas", areas=areas)


def _references(folder, lap, runs, shortcuts, **optional):
    references = component(
        "SceneReferences",
        collisionTree=f"{folder}/CollisionTree.bytes",
        defaultSpline="../Spline",
        defaultSplineSampler="../Spline",
        defaultSurface="Surfaces/Asphalt",
        light="../Sun",
        binaryRoot="../Looks/Road",
        driveZone="../DriveZone",
        podiumLocation="../Podium",
        cameraRuns=[f"../{run['name']}" for run in runs],
        shortcuts=[f"../{shortcut['name']}" for shortcut in shortcuts],
        **optional,
    )
    spans = [numbers(lap.fraction([jump.lip - RUN_UP, jump.lip + jump.gap + 12]), 4) for jump in lap.source.jumps]
    no_respawn = component("RespawnPreventionAreas", zones=[{"start": start, "end": end} for start, end in spans])
    lighting = [component("LightDataController")] if "lightData" in optional else []
    return scene_object("SceneReferences", references, no_respawn, _sound_areas(lap), *lighting)


def _looks(folder, stage, models):
    lap = stage.lap
    children = [scene_object(name, use=f"{folder}/{name}.glb") for name in models]
    lights = component(
        "MeshRenderer", mesh="TrackKit/StartLights.glb#StartLights", shared=["Materials/Track/StartLights"]
    )
    children.append(scene_object("StartLights", lights, component("StartLightsController"), **pose(lap, 0)))
    for mover in stage.movers:
        place = {"position": numbers(mover.position), "rotation": numbers([0, mover.yaw, 0])}
        file, materials = f"{folder}/{mover.name}.glb", [f"Materials/{name}" for name in mover.model.meshes()]
        renderer = component("MeshRenderer", mesh=f"{file}#{mover.name}", shared=materials)
        floor = [component("ShadowTarget")] if mover.is_floor else []
        children.append(scene_object(mover.name, renderer, mover.component, *floor, **place))
    for number, (template, position, yaw) in enumerate(stage.fixtures, 1):
        place = {"position": numbers(position), "rotation": numbers([0, yaw, 0])}
        children.append(scene_object(f"{template}{number}", use=f"TrackKit/{template}", **place))
    return scene_object("Looks", children=children)


def looks_scene(track, stage, models, views):
    """Only the looks, with a camera for each (eye, target, viewport)."""
    folder, cameras = f"Tracks/{track.name}", []
    for eye, target, viewport in views:
        x, y, z = np.subtract(target, eye)
        turn = numbers(np.degrees([np.arctan2(-y, np.hypot(x, z)), np.arctan2(x, z), 0]))
        camera = component("Camera", fieldOfView=55, near=1, far=1600, viewport=numbers(viewport, 4))
        cameras.append(scene_object("Camera", camera, position=numbers(eye), rotation=turn))
    if track.sky:
        air = [outlook.weather(track), _sun(track), scene_object("Sky", use=f"{folder}/Sky.glb")]
    else:
        air = [scene_object("Weather", use="TrackKit/SunnyWeather")]
    return [*cameras, *air, _looks(folder, stage, models)]


def _sun(track):
    turn = [track.climate.sun_pitch, track.climate.sun_yaw, 0]
    return (
        outlook.sun(track.climate, rotation=turn)
        if track.sky
        else scene_object("Sun", use="TrackKit/Sun", rotation=turn)
    )


def describe(track, stage, models, chunks):
    roadway = stage.roadway
    folder, lap = f"Tracks/{track.name}", roadway.lap
    occlusion = outlook.blind_stretches(lap, chunks)
    optional = {"occlusionSegments": "../Occlusion"} if occlusion else {}
    optional |= {"lightData": f"{folder}/LightData"} if stage.lamps else {}
    runs = [_camera_run(f"CameraRun{index + 1}", run) for index, run in enumerate(track.camera_runs)]
    shortcuts = [_shortcut(f"Shortcut{index + 1}", road, lap) for index, road in enumerate(roadway.shortcuts)]
    children = [
        _references(folder, lap, runs, shortcuts, **optional),
        scene_object("Colliders", use=f"{folder}/Colliders"),
        scene_object("Spline", _road_spline(lap), _racing_line(lap, track.line_reach)),
        *shortcuts,
        _checkpoints(lap, track.checkpoints),
        _grid(lap),
        scene_object("startFrame", **pose(lap, 0)),
        scene_object("EventDecorations", use="TrackKit/EventDecorations", **pose(lap, 0)),
        _marked_bends(lap),
        _drive_zone(lap),
        scene_object("Podium", position=numbers(stage.ground(*track.podium[:2])), rotation=[0, track.podium[2], 0]),
        _sun(track),
        *runs,
        _pads(roadway.roads),
        scene_object("PickUps", use=f"{folder}/PickUps"),
        *gadgets.describe(track, roadway),
        _looks(folder, stage, models),
        *occlusion,
    ]
    return scene_object("Track", children=children)
