"""Renders the pictures of rewards, kart parts, goods, quests, events and season passes: all, or those that are named.

blender -b -t 2 --python-exit-code 1 --python tools/models/reward_icons.py [-- Wood PART_ENGINE]
"""

import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
import event_designs
import part_designs
import quest_designs
import reward_designs
import shop_designs
from icon_studio import *

RIMS = [(4, (14, 16, 51))]


def show_tints(target):
    nodes = target.node_tree.nodes
    surface = nodes["Principled BSDF"].inputs
    target.node_tree.links.new(nodes.new("ShaderNodeVertexColor").outputs["Color"], surface["Base Color"])
    surface["Roughness"].default_value, surface["Specular"].default_value = 0.32, 0.25


if __name__ == "__main__":
    studio = IconStudio(256, RIMS, samples=24)
    bpy.context.scene.cycles.max_bounces = 2
    show_tints(material("Chest"))
    wanted = sys.argv[sys.argv.index("--") + 1 :] if "--" in sys.argv else None
    for folder, size, designs in (
        ("Rewards", 256, reward_designs.designs()),
        ("Parts", 256, part_designs.DESIGNS),
        ("Shop", 256, shop_designs.DESIGNS),
        ("Quests", 256, quest_designs.DESIGNS),
        ("Events", 256, event_designs.MARKS),
        ("Events", 512, event_designs.PARTIES),
        ("Pass", 512, event_designs.PASSES),
    ):
        studio.size = size
        for name, design in designs.items():
            if not wanted or name in wanted:
                studio.render(design(), CONTENT / "Ui" / folder / f"{name}.png")
