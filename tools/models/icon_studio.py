"""Renders a shape, as it is seen along +z, into a square picture with a rim."""

import tempfile

import numpy
from kart_icons import set_stage
from modelling import *
from PIL import Image
from scipy import ndimage

OVERSAMPLING = 2


def centred(shape):
    """In the middle of the picture, and just within the unit circle."""
    points = numpy.array(shape.points)
    shape = shape.move(*-(points.min(axis=0) + points.max(axis=0)) / 2)
    reach = numpy.abs(numpy.array(shape.points)[:, :2])
    return shape.scale(1 / max(reach.max(), numpy.hypot(*reach.T).max() / 1.2))


class IconStudio:
    """Sets the scene's camera and light. `rims` go from the inside out, as (pixels, colour)."""

    def __init__(self, size, rims, samples=40):
        self.size, self.rims = size, rims
        scene = bpy.context.scene
        set_stage(scene)
        scene.cycles.samples = samples
        scene.camera.location, scene.camera.rotation_euler = TO_BLENDER @ Vector((0, 0, -8)), (math.pi / 2, 0, math.pi)
        scene.camera.data.type, scene.camera.data.ortho_scale = "ORTHO", 2.22
        sun = scene.objects["Sun"]
        sun.rotation_euler = (TO_BLENDER @ Vector((0.5, -0.7, 0.7))).to_track_quat("-Z", "Y").to_euler()

    def picture(self, shape):
        settings = bpy.context.scene.render
        settings.resolution_x = settings.resolution_y = self.size * OVERSAMPLING
        model = make_object("Icon", [centred(shape)])
        with tempfile.TemporaryDirectory() as scratch:
            settings.filepath = f"{scratch}/icon.png"
            bpy.ops.render.render(write_still=True)
            icon = self._with_rims(Image.open(f"{scratch}/icon.png")).reduce(OVERSAMPLING)
        bpy.data.objects.remove(model)
        return icon

    def render(self, shape, path):
        path.parent.mkdir(parents=True, exist_ok=True)
        self.picture(shape).quantize(255, Image.Quantize.LIBIMAGEQUANT, dither=Image.Dither.NONE).save(path, optimize=True)

    def _with_rims(self, picture):
        distance = ndimage.distance_transform_edt(numpy.asarray(picture)[..., 3] < 128)
        for width, colour in self.rims:
            rim = Image.new("RGBA", picture.size, colour)
            rim.putalpha(Image.fromarray((numpy.clip(width * OVERSAMPLING - distance, 0, 1) * 255).astype("uint8")))
            picture = Image.alpha_composite(rim, picture)
        return picture
