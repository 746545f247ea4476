"""Describes what a track may have beyond its road: gravity zones, switching pads, props, crates, volleys."""

import numpy as np

from objects import component, numbers, pose, scene_object, spline
from source import LEFT, RIGHT

ZONE_HEIGHT = 80


def zone(name, lap, start, end, rules):
    """A trigger round a stretch of the lap that is about straight."""
    middle = (start + end) / 2
    width = 2 * max(lap.edge(middle, RIGHT), -lap.edge(middle, LEFT)) + 10
    box = component("BoxCollider", size=numbers([width, ZONE_HEIGHT, end - start]), trigger=True)
    place = {"position": numbers(lap.point(middle)), "rotation": numbers([0, lap.yaw(middle), 0])}
    return scene_object(name, box, rules, layer="triggers", **place)


def _crate(number, road, place):
    """The burst lies beside the box, which is gone by the time that it is seen."""
    trigger = component(
        "KartTrigger",
        OnKartEntered=[{"to": "../Burst", "call": call} for call in ("Particles.Play", "AudioSource.Play")],
        OnLocalKartEntered=[{"to": "../..", "call": "DestroyableItemsManager.DestroyItemLocal", "with": number}],
    )
    box = scene_object("Box", component("ObjectIDController", objectID=number), trigger, use="TrackKit/Crate")
    children = [box, scene_object("Burst", use="TrackKit/CrateBurst")]
    return scene_object(f"Crate{number}", children=children, **pose(road, *place))


def _rolling(obstacle, **fields):
    return component(
        "MovingObjectSpawner",
        helperObject="@TrackKit/ObstacleCarrier",
        movingObject=f"@TrackKit/{obstacle.template}",
        sampler=".",
        speed=obstacle.speed,
        scaleObject=True,
        # Computer drivers avoid a ball of this radius. The templates fill half of it, which leaves room for a kart.
        scaleMultiplier=2 * obstacle.radius,
        verticalOffset=-obstacle.radius,
        rotateX=round(np.degrees(obstacle.speed / obstacle.radius) / 60, 2),
        **fields,
    )


def _obstacle(obstacle, lap):
    way, loops = lap.point(*np.transpose(obstacle.way)), len(obstacle.way) > 2
    seconds_round = np.linalg.norm(way - np.roll(way, 1, axis=0), axis=1).sum() / obstacle.speed
    spawner = _rolling(
        obstacle,
        simultaneousObjects=obstacle.count,
        splineFollowMode="Loop" if loops else "PingPong",
        spawnMode="FixedDelay",
        minStartDelay=round(seconds_round / obstacle.count, 2),
        autoRotateObject=obstacle.rolls,
    )
    return scene_object(obstacle.template, spline(way, loops), spawner)


def _volley(volley, lap):
    spawner = _rolling(volley, simultaneousObjects=2, spawnMode="Manual", autoReset=True, autoRotateObject=True)
    ways = [
        scene_object(f"Way{number}", spline(lap.point(*np.transpose(way))), spawner)
        for number, way in enumerate(volley.ways, 1)
    ]
    turns = component(
        "MovingObjectMultiSpawnerController",
        spawners=[way["name"] for way in ways],
        triggerDelay=volley.seconds,
        triggerMode="SemiRandom",
    )
    return scene_object(volley.template, turns, children=ways)


def describe(track, roadway):
    """A group for each kind that the track has."""
    lap, roads = roadway.lap, roadway.roads
    props = [(road, prop) for road in roads for prop in road.source.props]
    crates = [(road, place) for road in roads for place in road.source.crates]
    obstacles = [_obstacle(each, lap) for each in track.obstacles] + [_volley(each, lap) for each in track.volleys]
    zones = [
        zone(f"Zone{number}", lap, start, end, component("GravityTrigger", gravityMultiplier=share))
        for number, (start, end, share) in enumerate(lap.source.gravity, 1)
    ]
    switches = [
        scene_object(f"Switch{number}", use="TrackKit/SwitchingPads", **pose(lap, metres))
        for number, metres in enumerate(lap.source.switches, 1)
    ]
    knockable = [
        scene_object(f"{name}{number}", use=f"TrackKit/{name}", **pose(road, *place, 0.1))
        for number, (road, (name, *place)) in enumerate(props, 1)
    ]
    culling = component("LayerCullManager", cullLayers=[{"layerName": "props", "cullDistance": 0.15}])
    groups = [
        scene_object("Obstacles", children=obstacles),
        scene_object("GravityZones", children=zones),
        scene_object("SwitchingPads", children=switches),
        scene_object("Props", culling, children=knockable),
        scene_object(
            "Crates",
            component("DestroyableItemsManager"),
            children=[_crate(number, *crate) for number, crate in enumerate(crates, 1)],
        ),
    ]
    return [group for group in groups if group["children"]]
