"""Describes what lies on a track's roads to be picked up, and the boards beside them that show advertisements. The game
type decides which of it a race keeps."""

import numpy as np

from model import Model
from objects import component, numbers, pose, scene_object
from palette import VIOLET, WHITE

BOX_SPACING = 4.2
DRIFT_ZONE_LIFT, DRIFT_STRIPE = 0.05, 4


def _placed(name, template, road_points, **details):
    return [
        scene_object(f"{name}{index + 1}", use=template, position=numbers(point), **details)
        for index, point in enumerate(road_points)
    ]


def _each(roads, kind):
    return [(road, entry) for road in roads for entry in getattr(road.source, kind)]


def _along(roads, kind):
    """The points of rows that run along the road."""
    for road, (start, end, across_start, across_end, count) in _each(roads, kind):
        yield from road.point(np.linspace(start, end, count), np.linspace(across_start, across_end, count))


def _across(roads, kind):
    """The points of rows that span the road, so closely that no kart slips through."""
    for road, metres in _each(roads, kind):
        count = round(2 * float(road.half_width(metres)) / BOX_SPACING)
        yield from road.point(metres, (np.arange(count) - (count - 1) / 2) * BOX_SPACING)


def _forced_boxes(roads):
    return [
        scene_object(
            f"ForcedBox{index + 1}",
            use="Race/PickUps/ItemBox",
            position=numbers(road.point(metres, across)),
            set={"PickUp/ItemBoxController.overrideItemID": weapon},
        )
        for index, (road, (metres, across, weapon)) in enumerate(_each(roads, "forced_boxes"))
    ]


def _collectables(roads):
    """Every event's tokens lie on the same spots: only one event's are ever there."""
    points = list(_along(roads, "collectables"))
    return [token for event in ("Summer", "Winter") for token in _placed(event, f"Race/PickUps/{event}Token", points)]


def _billboard(track, index, road, metres, side, distance):
    """Turned towards those who come along the road."""
    return scene_object(
        f"Billboard{index + 1}",
        use="TrackKit/Billboard",
        adUnit=f"{track.name}-{index + 1}",
        position=numbers(road.point(metres, road.edge(metres, side) + side * distance)),
        rotation=numbers([0, road.yaw(metres) + side * 25, 0]),
    )


def _trigger(index, road, trigger):
    width = 2 * float(road.half_width(trigger.metres)) + 20
    gate = component("BoxCollider", center=[0, 2, 0], size=numbers([width, 8, 2]), trigger=True)
    rules = component("WeaponObjectTrigger", weaponToGive=trigger.weapon, oneTime=trigger.once, localPlayerOnly=True)
    return scene_object(f"Trigger{index + 1}", gate, rules, layer="triggers", **pose(road, trigger.metres))


def drift_zones(lap):
    """Striped sheets over the marked bends, on which drifting earns time in a drift challenge."""
    model = Model()
    for bend in (bend for bend in lap.bends if bend.marked):
        cuts = np.linspace(bend.start, bend.end, round((bend.end - bend.start) / DRIFT_STRIPE) + 1)
        for index, metres in enumerate(np.stack([cuts[:-1], cuts[1:]], axis=1)[:, :, None]):
            points = lap.point(metres, lap.half_width(metres) * np.array([-1, 1]), DRIFT_ZONE_LIFT)
            model.sheet(points, WHITE if index % 2 else VIOLET, material="Track/DriftZone", glow=1)
    return {"DriftZones": model}


def _drift_zones(folder):
    mesh = f"{folder}/DriftZones.glb#DriftZones"
    return scene_object(
        "DriftZones",
        component("MeshRenderer", mesh=mesh, shared=["Materials/Track/DriftZone"]),
        component("MeshCollider", mesh=mesh),
        component("SurfaceData", surfaceDef="Surfaces/Asphalt", isRoad=True, isDriftChallenge=True),
        component("DriftChallengeSurface"),
        layer="ground",
    )


def describe(track, roads):
    box = "Race/PickUps/ItemBox"
    clocks = (road.point(*place) for road, place in _each(roads, "clocks"))
    groups = [
        scene_object("Coins", children=_placed("Coin", "Race/PickUps/Coin", _along(roads, "coins"))),
        scene_object("ItemBoxes", children=_placed("Box", box, _across(roads, "item_boxes")) + _forced_boxes(roads)),
        scene_object(
            "ExtraItemBoxes",
            component("ExtraItemBoxesHelper"),
            children=_placed("ExtraBox", box, _across(roads, "extra_boxes")),
        ),
        scene_object("Clocks", children=_placed("Clock", "Race/PickUps/Clock", clocks)),
        scene_object("EventTokens", children=_collectables(roads)),
        scene_object(
            "Triggers", children=[_trigger(index, *entry) for index, entry in enumerate(_each(roads, "triggers"))]
        ),
        _drift_zones(f"Tracks/{track.name}"),
        scene_object(
            "Billboards",
            children=[_billboard(track, index, road, *place) for index, (road, place) in enumerate(_each(roads, "billboards"))],
        ),
    ]
    return scene_object("PickUps", children=groups)
