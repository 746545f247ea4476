"""What is seen from where: a track's sky and weather, its light for karts, and what its tunnels hide."""

import numpy as np
from scipy.spatial import cKDTree

import gadgets
from light import Tracer
from model import POSITION, unit
from objects import component, numbers, scene_object
from palette import mix

LIGHT_DATA_SIZE, LIGHT_DATA_MARGIN = 512, 40
FULL_SUN = np.array([0.47, 0.41, 0.25])  # what the engine's sun adds at an intensity of 1
KART_FILL = 0.28  # of white in the light on karts, which must keep their colours at night
CAMERA_LAG = 12  # metres that the camera may be behind its kart, or a kart ahead of its last place
TUNNEL_SIGHT = 240


def _colour(light):
    return "#" + "".join(f"{round(channel * 255):02X}" for channel in np.clip(light, 0, 1))


def sun(climate, **details):
    light = (np.array(climate.sunlit) - climate.sky_light).clip(0.05) / FULL_SUN
    look = {"Light.color": _colour(light / light.max()), "Light.intensity": round(light.max(), 2)}
    return scene_object("Sun", use="TrackKit/Sun", set=look, **details)


def weather(track):
    climate = track.climate
    air = component(
        "Atmosphere",
        skyLight=_colour(mix(np.array(climate.sky_light), 1, KART_FILL)),
        groundLight=_colour(mix(np.array(climate.ground_light), 1, KART_FILL) * 0.7),
        hazeColor=climate.haze,
        hazeStart=climate.haze_reach[0],
        hazeEnd=climate.haze_reach[1],
        sky=f"Materials/{track.name}/Sky",
    )
    return scene_object("Weather", air)


def sky(track):
    """Stays round the camera. Its own mesh only draws where the engine's sky is not to."""
    dome = component("MeshRenderer", mesh="TrackKit/SkyDome.glb#SkyDome", shared=[f"Materials/{track.name}/Sky"])
    children = [scene_object("Model", use=f"Tracks/{track.name}/Sky.glb")]
    children += [scene_object(name, use=f"TrackKit/{name}") for name in track.sky_effects]
    following = component("FollowPosition", rotateSpeed=0)
    return scene_object("Sky", following, dome, component("SkyboxHandler"), children=children)


def light_data(track, lap, lighting):
    """The asset, and its picture: each texel has the light a little above the nearest place on the lap."""
    line = lap.point(lap.stations(5))
    centre, half = (line.min(axis=0) + line.max(axis=0)) / 2, np.ptp(line, axis=0).max() / 2 + LIGHT_DATA_MARGIN
    steps = ((np.arange(LIGHT_DATA_SIZE) + 0.5) / LIGHT_DATA_SIZE * 2 - 1) * half
    x, z = np.meshgrid(steps, -steps)
    points = np.stack([x, 0 * x, z], axis=-1).reshape(-1, 3) + centre
    metres, across = lap.locate(points)
    near = np.abs(across) < lap.half_width(metres) + 8
    within = np.clip(across, -lap.half_width(metres), lap.half_width(metres))
    factors = np.ones(points.shape)
    factors[near] = lighting.local_light(lap.point(metres[near], within[near], 1))
    picture = f"Tracks/{track.name}/KartLight.png"
    camera = {"cameraPosition": numbers(centre + (0, 100, 0)), "cameraDepth": 0, "cameraSize": round(half, 2)}
    asset = {"type": "LightDataAsset", "lightData": picture, "lightDataFront": picture} | camera
    return asset, factors.reshape(LIGHT_DATA_SIZE, LIGHT_DATA_SIZE, 3)


def _blind_stretch(lap, tunnel, tracer):
    """From and to: where a driver is too deep in a tunnel to see its end. Empty if there is no such place."""
    across, lift = np.meshgrid(np.linspace(-1, 1, 9) * lap.half_width(tunnel.end), [1, 4, 7])
    mouth = lap.point(tunnel.end, across.ravel(), lift.ravel())
    start = tunnel.start + 2 * CAMERA_LAG
    for metres in np.arange(start, tunnel.end, 4):
        for eye in lap.point(metres, np.array([-1, 0, 1]) * lap.half_width(metres), 2.5):
            if tracer.is_open(mouth, unit(eye - mouth), np.linalg.norm(eye - mouth, axis=1)).any():
                return (start, metres - CAMERA_LAG) if metres - start > 3 * CAMERA_LAG else ()
    return ()


def _near(lap, tunnel, chunks):
    finder = cKDTree(lap.point(lap.stations(4, tunnel.start, tunnel.end)))

    def reaches_in(model):
        return any(finder.query(mesh.vertices[:, POSITION])[0].min() < 25 for mesh in model.meshes().values())

    return [link for link, model in chunks.items() if reaches_in(model)]


def blind_stretches(lap, chunks):
    """Triggers and segments that leave out sky and far scenery deep in the tunnels. `chunks` are models by their paths
    below the track's looks."""
    chunks = {f"../Looks/{path}": model for path, model in chunks.items()}
    tracer, sight = Tracer(chunks.values()), {"farClipLength": TUNNEL_SIGHT, "skyboxEnabled": False}
    triggers, borders = [], [(0, list(chunks))]
    for tunnel in lap.source.tunnels:
        if not (stretch := _blind_stretch(lap, tunnel, tracer)):
            continue
        (start, end), near = stretch, _near(lap, tunnel, chunks)
        cuts = np.linspace(start, end, int((end - start) / 16) + 2)
        # A segment keeps what the last one showed. So they are short, yet longer than a kart drives between two looks.
        borders += [*((cut, near) for cut in cuts[:-1]), (end, list(chunks))]
        for a, b in zip(cuts, cuts[1:]):
            rules = component("SkyboxTrigger", settings=sight)
            triggers.append(gadgets.zone(f"SkyTrigger{len(triggers) + 1}", lap, a - 3, b + 3, rules))
    if not triggers:
        return []
    shares = numbers([*lap.fraction([metres for metres, _ in borders]), 1], 4)
    segments = [
        {"startPercent": start, "endPercent": end, "visibleRenderers": visible}
        for start, end, (_, visible) in zip(shares, shares[1:], borders)
    ]
    container = component("OcclusionSegmentListContainer", allRenderers=list(chunks), occlusionSegments=segments)
    return [scene_object("Occlusion", container, children=triggers)]
