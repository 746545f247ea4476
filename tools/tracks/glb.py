"""Writes models as binary glTF: a node a model, a primitive a material, light baked into the colours."""

import json
import struct

import numpy as np

from model import COLOUR, LIGHT_UV, POSITION, UV

COMPONENT_TYPES = {"uint8": 5121, "uint16": 5123, "uint32": 5125, "float32": 5126}
MIRROR = np.array([-1, 1, 1])


class _File:
    def __init__(self):
        self.data = bytearray()
        self.lists = {key: [] for key in ("nodes", "meshes", "materials", "accessors", "bufferViews")}

    def append(self, key, entry):
        self.lists[key].append(entry)
        return len(self.lists[key]) - 1

    def accessor(self, values, **details):
        view = self.append("bufferViews", {"buffer": 0, "byteOffset": len(self.data), "byteLength": values.nbytes})
        self.data += values.tobytes() + bytes(-values.nbytes % 4)
        kind = "SCALAR" if values.ndim == 1 else f"VEC{values.shape[1]}"
        component = COMPONENT_TYPES[values.dtype.name]
        entry = {"bufferView": view, "componentType": component, "count": len(values), "type": kind}
        return self.append("accessors", entry | details)

    def material(self, name):
        entry, known = {"name": name}, self.lists["materials"]
        return known.index(entry) if entry in known else self.append("materials", entry)

    def primitive(self, material, mesh):
        vertices, triangles = _welded(mesh)
        positions = (vertices[:, POSITION] * MIRROR).astype("float32")
        bounds = {"min": positions.min(axis=0).tolist(), "max": positions.max(axis=0).tolist()}
        attributes = {"POSITION": self.accessor(positions, **bounds)}
        if (vertices[:, COLOUR] < 1).any():
            colours = np.pad(_linear(vertices[:, COLOUR]), ((0, 0), (0, 1)), constant_values=1)
            attributes["COLOR_0"] = self.accessor(np.round(colours * 255).astype("uint8"), normalized=True)
        for name, columns in (("TEXCOORD_0", UV), ("TEXCOORD_1", LIGHT_UV)):
            if vertices[:, columns.start : LIGHT_UV.stop].any():
                attributes[name] = self.accessor(vertices[:, columns].astype("float32"))
        indices = triangles[:, ::-1].ravel().astype("uint16" if len(vertices) < 65535 else "uint32")
        return {"attributes": attributes, "indices": self.accessor(indices), "material": self.material(material)}


def _linear(colours):
    return np.where(colours < 0.04045, colours / 12.92, ((colours + 0.055) / 1.055) ** 2.4)


def _welded(mesh):
    """Joins vertices that differ in nothing but the normal, which isn't stored, or a shade nobody sees."""
    vertices = mesh.vertices.copy()
    vertices[:, POSITION] = np.round(vertices[:, POSITION] * 512) / 512
    vertices[:, COLOUR] = np.clip(vertices[:, COLOUR], 0, 1)
    keys = np.hstack(
        [vertices[:, POSITION], np.round(vertices[:, COLOUR] * 12), vertices[:, UV], vertices[:, LIGHT_UV]]
    )
    _, first, index = np.unique(keys + 0.0, axis=0, return_index=True, return_inverse=True)
    in_order_of_use = np.argsort(first)
    return vertices[first[in_order_of_use]], np.argsort(in_order_of_use)[index][mesh.triangles]


def write(path, models):
    """`models` maps the names of nodes to models."""
    file = _File()
    for name, model in models.items():
        primitives = [file.primitive(material, mesh) for material, mesh in model.meshes().items()]
        file.append("nodes", {"name": name, "mesh": file.append("meshes", {"name": name, "primitives": primitives})})
    scene = {"nodes": list(range(len(models)))}
    document = {"asset": {"version": "2.0"}, "scene": 0, "scenes": [scene], "buffers": [{"byteLength": len(file.data)}]}
    text = json.dumps(document | file.lists, separators=(",", ":")).encode()
    text += b" " * (-len(text) % 4)
    chunks = struct.pack("<I4s", len(text), b"JSON") + text + struct.pack("<I4s", len(file.data), b"BIN\0") + file.data
    path.parent.mkdir(parents=True, exist_ok=True)
    path.write_bytes(struct.pack("<4sII", b"glTF", 2, 12 + len(chunks)) + chunks)
