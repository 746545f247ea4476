"""The colours of content/Theme.json as constants: "YellowLight" is YELLOW_LIGHT. The game reads the same file."""

import json
import pathlib
import re

COLOURS = json.loads((pathlib.Path(__file__).resolve().parents[1] / "content/Theme.json").read_text())["colors"]

globals().update({re.sub(r"(?<=[a-z])(?=[A-Z])", "_", name).upper(): colour for name, colour in COLOURS.items()})
