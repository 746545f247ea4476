"""Shrinks a .glb in place: whole numbers in place of fractions where glTF allows them, and equal data only once."""

import json
import struct

import numpy

FLOAT = 5126
TYPES = {5120: numpy.int8, 5121: numpy.uint8, 5122: numpy.int16, 5123: numpy.uint16, 5125: numpy.uint32, FLOAT: numpy.float32}
STORED_AS = {"NORMAL": 5120, "TEXCOORD_0": 5123, "WEIGHTS_0": 5121, "rotation": 5122}


def _uses(document):
    """Each link to an accessor, as (holder, key, meaning)."""
    for mesh in document.get("meshes", []):
        for primitive in mesh["primitives"]:
            yield primitive, "indices", "indices"
            yield from ((primitive["attributes"], name, name) for name in primitive["attributes"])
    for skin in document.get("skins", []):
        yield skin, "inverseBindMatrices", "matrices"
    for animation in document.get("animations", []):
        for channel in animation["channels"]:
            sampler = animation["samplers"][channel["sampler"]]
            yield sampler, "input", "times"
            yield sampler, "output", channel["target"]["path"]


def _stored(document, binary, accessor, meaning):
    """The accessor without its view, its bytes, and the stride that they need."""
    view = document["bufferViews"][accessor["bufferView"]]
    data = binary[view.get("byteOffset", 0) :][: view["byteLength"]]
    values = numpy.frombuffer(data, TYPES[accessor["componentType"]]).reshape(accessor["count"], -1)
    accessor = {key: value for key, value in accessor.items() if key != "bufferView"}
    if meaning in STORED_AS and accessor["componentType"] == FLOAT:
        kind = TYPES[STORED_AS[meaning]]
        values = numpy.round(values * numpy.iinfo(kind).max).astype(kind)
        accessor.update(componentType=STORED_AS[meaning], normalized=True)
    if meaning == "NORMAL":
        return accessor, numpy.pad(values, ((0, 0), (0, 1))).tobytes(), {"byteStride": 4}
    return accessor, values.tobytes(), {}


def compact_glb(file):
    """For a file without pictures."""
    whole = file.read_bytes()
    text_end = 20 + struct.unpack_from("<I", whole, 12)[0]
    document, binary = json.loads(whole[20:text_end]), whole[text_end + 8 :]

    accessors, views, numbers, packed = [], [], {}, b""
    for holder, key, meaning in _uses(document):
        accessor, data, stride = _stored(document, binary, document["accessors"][holder[key]], meaning)
        holder[key] = numbers.setdefault((json.dumps(accessor), data), len(accessors))
        if holder[key] == len(accessors):
            accessors.append({**accessor, "bufferView": len(views)})
            views.append({"buffer": 0, "byteOffset": len(packed), "byteLength": len(data), **stride})
            packed += data + b"\0" * (-len(data) % 4)

    document.update(accessors=accessors, bufferViews=views, buffers=[{"byteLength": len(packed)}])
    document["extensionsUsed"] = document["extensionsRequired"] = ["KHR_mesh_quantization"]
    text = json.dumps(document, separators=(",", ":")).encode()
    text += b" " * (-len(text) % 4)
    chunks = struct.pack("<I4s", len(text), b"JSON") + text + struct.pack("<I4s", len(packed), b"BIN\0") + packed
    file.write_bytes(struct.pack("<4sII", b"glTF", 2, 12 + len(chunks)) + chunks)
