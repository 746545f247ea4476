"""Describes everything of a track that the rules use, as a template for its scene."""

import numpy as np
from scipy.ndimage import gaussian_filter1d

from light import SUN_PITCH, SUN_YAW
from roadway import GRID_PLACES, PAD_SIZE
from source import LEFT, RIGHT
from terrain import WATER_LEVEL

SPLINE_STEP = 5
LINE_POINTS = 200
RUN_UP = 60  # metres that a kart needs from standing to clear a jump


def _numbers(values, digits=2):
    return (np.round(np.asarray(values, float), digits) + 0.0).tolist()


def _object(name, *components, **details):
    return {"name": name} | details | ({"components": list(components)} if components else {})


def _component(kind, **fields):
    return {"type": kind} | fields


def _pose(road, metres, across=0, lift=0):
    pitch = np.degrees(np.arcsin(road.normal(metres) @ road.forward(metres)))
    roll = np.degrees(np.arctan(road.cross_slope(metres)))
    return {
        "position": _numbers(road.point(metres, across, lift)),
        "rotation": _numbers([pitch, road.yaw(metres), roll]),
    }


def _spline(points, loops=False, **fields):
    return _component("SplineSampler", points=_numbers(points), loops=loops, **fields)


def _road_spline(road):
    metres = np.linspace(0, road.length, round(road.length / SPLINE_STEP), endpoint=not road.closed)
    shape = {"normals": _numbers(road.normal(metres)), "sizes": _numbers(2 * road.half_width(metres), 1)}
    return _spline(road.point(metres), road.closed, **shape)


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
    return _component(
        "AIPathDef", points=[{"position": _numbers(point), "t": round(t, 4)} for point, t in zip(points, fractions)]
    )


def _checkpoints(lap, places):
    def checkpoint(index, metres):
        width = 2 * max(lap.edge(metres, RIGHT), -lap.edge(metres, LEFT)) + 2
        # Its near side lies on the place, so that a lap ends at the painted line.
        box = _component("BoxCollider", center=[0, 2, 2], size=_numbers([width, 8, 4]), trigger=True)
        return _object(f"Checkpoint{index}", box, layer="triggers", tag="checkpoint", **_pose(lap, metres))

    return _object(
        "Checkpoints", _component("CheckpointManager"), children=[checkpoint(*entry) for entry in enumerate(places)]
    )


def _grid(lap):
    places = [_object(f"Place{index + 1}", **_pose(lap, *place, 0.05)) for index, place in enumerate(GRID_PLACES)]
    return _object("SpawnPoints", _component("SpawnManager"), children=places)


def _marked_bends(lap):
    bends = []
    for index, bend in enumerate(bend for bend in lap.bends if bend.marked):
        ends = [_object("Entry", **_pose(lap, bend.start)), _object("Exit", **_pose(lap, bend.end))]
        bends.append(_object(f"Bend{index + 1}", children=ends))
    return _object("MarkedBends", children=bends)


def _shortcut(name, road, lap):
    start, end = _numbers(lap.fraction(lap.locate(road.point([0, road.length]))[0]), 4)
    rules = _component("ShortcutDef", sampler=".", startPercent=start, endPercent=end)
    return _object(name, _road_spline(road), rules)


def _pads(roads):
    pads = [(road, pad) for road in roads for pad in road.source.pads]
    size = {"BoxCollider.size": [PAD_SIZE[0], 2.5, PAD_SIZE[1]]}
    children = [
        _object(f"Pad{index + 1}", use="TrackKit/BoostPad", set=size, **_pose(road, *pad))
        for index, (road, pad) in enumerate(pads)
    ]
    return _object("BoostPads", children=children)


def _obstacle(obstacle, lap):
    way, loops = lap.point(*np.transpose(obstacle.way)), len(obstacle.way) > 2
    seconds_round = np.linalg.norm(way - np.roll(way, 1, axis=0), axis=1).sum() / obstacle.speed
    spawner = _component(
        "MovingObjectSpawner",
        helperObject="@TrackKit/ObstacleCarrier",
        movingObject=f"@TrackKit/{obstacle.template}",
        sampler=".",
        simultaneousObjects=obstacle.count,
        speed=obstacle.speed,
        splineFollowMode="Loop" if loops else "PingPong",
        spawnMode="FixedDelay",
        minStartDelay=round(seconds_round / obstacle.count, 2),
        scaleObject=True,
        # Computer drivers avoid a ball of this radius. The templates fill half of it, which leaves room for a kart.
        scaleMultiplier=2 * obstacle.radius,
        verticalOffset=-obstacle.radius,
        autoRotateObject=obstacle.rolls,
        rotateX=round(np.degrees(obstacle.speed / obstacle.radius) / 60, 2),
    )
    return _object(obstacle.template, _spline(way, loops), spawner)


def _camera_run(name, run):
    splines = [_object("Move", _spline(run.move)), _object("Look", _spline(run.look))]
    return _object(name, _component("CameraPathHelper", moveSpline="Move", lookSpline="Look"), children=splines)


def _drive_zone(lap):
    points = lap.point(lap.stations(5))
    low, high = points.min(axis=0) - (30, 0, 30), points.max(axis=0) + 30
    low[1] = WATER_LEVEL - 1
    return _object("DriveZone", position=_numbers((low + high) / 2), scale=_numbers((high - low) / 2))


def colliders(track, surfaces):
    """A template of their own, from which the collision tree is built."""
    folder = f"Tracks/{track.name}"

    def ground(guid, surface):
        mesh = f"{folder}/Collision.glb#{surface}"
        marker = _component("MeshColliderGUID", guid=guid, collisionMesh=mesh)
        data = _component("SurfaceData", surfaceDef=f"Surfaces/{surface}", isRoad=surface == "Asphalt")
        return _object(surface, _component("MeshCollider", mesh=mesh), marker, data, layer="ground")

    walls = _object("Walls", _component("MeshCollider", mesh=f"{folder}/Collision.glb#Walls"), layer="wall")
    return _object("Colliders", children=[ground(*entry) for entry in enumerate(surfaces, 1)] + [walls])


def _cheering(lap):
    sound = {"ambientSoundClip": "Sounds/Crowd.ogg", "volumeLerpTime": 0.8}
    areas = []
    for start, end, volume in lap.source.cheers:
        start, end = _numbers(lap.fraction(lap.wrap([start, end])), 4)
        loudness = {"ambientSoundVolume": volume, "musicVolumeMultiplier": round(1 - volume, 2)}
        areas.append({"start": start, "end": end} | sound | loudness)
    return _component("AmbientSoundAreas", areas=areas)


def _references(folder, lap, runs, shortcuts):
    references = _component(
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
    )
    spans = [_numbers(lap.fraction([jump.lip - RUN_UP, jump.lip + jump.gap + 12]), 4) for jump in lap.source.jumps]
    no_respawn = _component("RespawnPreventionAreas", zones=[{"start": start, "end": end} for start, end in spans])
    return _object("SceneReferences", references, no_respawn, _cheering(lap))


def _looks(folder, lap, models, movers):
    children = [_object(name, use=f"{folder}/{name}.glb") for name in models]
    lights = _component(
        "MeshRenderer", mesh="TrackKit/StartLights.glb#StartLights", shared=["Materials/Track/StartLights"]
    )
    children.append(_object("StartLights", lights, _component("StartLightsController"), **_pose(lap, 0)))
    for name, _, position, yaw, axis, speed in movers:
        turning = _component("RotateController", axis=list(axis), rotateSpeed=speed)
        model = _object("Model", use=f"{folder}/{name}.glb")
        children.append(_object(name, turning, position=_numbers(position), rotation=[0, yaw, 0], children=[model]))
    return _object("Looks", children=children)


def postcard_scene(track, stage, models):
    """Only the looks, seen from where the first camera run begins."""
    eye, target = (np.array(points[0], float) for points in (track.camera_runs[0].move, track.camera_runs[0].look))
    x, y, z = target - eye
    turn = _numbers(np.degrees([np.arctan2(-y, np.hypot(x, z)), np.arctan2(x, z), 0]))
    camera = _component("Camera", fieldOfView=55, near=1, far=1600)
    return [
        _object("Camera", camera, position=_numbers(eye), rotation=turn),
        _object("Weather", use="TrackKit/SunnyWeather"),
        _looks(f"Tracks/{track.name}", stage.lap, models, stage.movers),
    ]


def describe(track, stage, models):
    roadway = stage.roadway
    folder, lap = f"Tracks/{track.name}", roadway.lap
    runs = [_camera_run(f"CameraRun{index + 1}", run) for index, run in enumerate(track.camera_runs)]
    shortcuts = [_shortcut(f"Shortcut{index + 1}", road, lap) for index, road in enumerate(roadway.shortcuts)]
    children = [
        _references(folder, lap, runs, shortcuts),
        _object("Colliders", use=f"{folder}/Colliders"),
        _object("Spline", _road_spline(lap), _racing_line(lap, track.line_reach)),
        *shortcuts,
        _checkpoints(lap, track.checkpoints),
        _grid(lap),
        _object("startFrame", **_pose(lap, 0)),
        _marked_bends(lap),
        _drive_zone(lap),
        _object("Podium", position=_numbers(stage.ground(*track.podium[:2])), rotation=[0, track.podium[2], 0]),
        _object("Sun", use="TrackKit/Sun", rotation=[SUN_PITCH, SUN_YAW, 0]),
        *runs,
        _pads(roadway.roads),
        _object("PickUps", use=f"{folder}/PickUps"),
        _object("Obstacles", children=[_obstacle(obstacle, lap) for obstacle in track.obstacles]),
        _looks(folder, lap, models, stage.movers),
    ]
    return _object("Track", children=children)
