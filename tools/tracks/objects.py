"""The pieces that the game's scenes and templates are written from."""

import numpy as np


def numbers(values, digits=2):
    return (np.round(np.asarray(values, float), digits) + 0.0).tolist()


def scene_object(name, *components, **details):
    return {"name": name} | details | ({"components": list(components)} if components else {})


def component(kind, **fields):
    return {"type": kind} | fields


def pose(road, metres, across=0, lift=0):
    pitch = np.degrees(np.arcsin(road.normal(metres) @ road.forward(metres)))
    roll = np.degrees(np.arctan(road.cross_slope(metres)))
    return {
        "position": numbers(road.point(metres, across, lift)),
        "rotation": numbers([pitch, road.yaw(metres), roll]),
    }


def spline(points, loops=False, **fields):
    return component("SplineSampler", points=numbers(points), loops=loops, **fields)
