"""The coin that charges a kart's battery: a golden rim round a blue face with a bolt. A track holds dozens, so it is frugal."""

import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).parent))
from modelling import *

BOLT = [(0.20, 0.54), (-0.32, -0.08), (-0.04, -0.08), (-0.20, -0.54), (0.32, 0.10), (0.04, 0.10)]

clear_scene()
glowing = material("Coin", emission="#202018")
gold, face, bolt = (Paint(glowing, tint) for tint in ("#FFC928", "#1B6FE0", "#FFF27A"))

disc = lathe([(0.58, -0.12), (0.76, -0.08), (0.76, 0.08), (0.58, 0.12)], gold, sides=12).turn(x=90)
disc = disc.paint(face, where=lambda centre: abs(centre.z) > 0.11)
export("Models/Coin.glb", [make_object("Coin", [disc, prism(BOLT, 0.36, bolt)])])
