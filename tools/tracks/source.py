"""What a track is written as. Places along a road are metres from its start; `across` is metres to the right.

Values that change along a road are lists of (metres, value): numbers are blended from one to the next,
names and colours hold until the next.
"""

from dataclasses import dataclass, field

from climate import Climate
from palette import CORAL, GRASS, WHITE, YELLOW

LEFT, RIGHT = -1, 1
BOTH = (LEFT, RIGHT)
WATER_LEVEL = -2.6


@dataclass
class Corner:
    """A point of the polygon that the centre line rounds off. Marked ones get kerbs and arrow boards."""

    x: float
    z: float
    radius: float = 0
    bank: float = 0
    marked: bool = False


@dataclass
class Wall:
    """Blocks of a shape (see `WALL_SHAPES`) in colours that take turns, perhaps with a shining stripe."""

    shape: str = "barrier"
    colours: tuple = (CORAL, WHITE)
    stripe: object = None


@dataclass
class Jump:
    """A ramp that ends at `lip`, `rise` above the road, followed by a gap whose bottom lies at `floor`."""

    lip: float
    ramp: float
    rise: float
    gap: float
    floor: float = WATER_LEVEL


@dataclass
class Tunnel:
    """A vault over the road, in a ridge that reaches `spread` beyond the walls. No daylight gets far into it."""

    start: float
    end: float
    lining: tuple  # colours that take turns along it
    strata: tuple  # the ridge's colours, from its foot to its top
    gloom: object  # the light that is left inside
    height: float = 11
    ridge_height: float = 30
    spread: float = 24
    roughness: float = 0.7


@dataclass
class Patch:
    """A blot of another surface on the road: oil, ice."""

    surface: str
    metres: float
    across: float
    radius: float


@dataclass
class Turntable:
    """A disc in the road that carries karts round with it, clockwise at `speed` degrees a second."""

    metres: float
    across: float
    radius: float
    speed: float


@dataclass
class WeaponTrigger:
    """A line across the road at which a player with an empty slot gets a weapon, in every game type: for lessons."""

    metres: float
    weapon: str
    once: bool = True


@dataclass
class RoadSource:
    corners: list
    widths: list
    heights: list = ((0, 0),)
    surfaces: list = ((0, "Asphalt"),)
    verge_widths: dict = field(default_factory=lambda: {LEFT: [(0, 0)], RIGHT: [(0, 0)]})
    verge_surfaces: list = ((0, "Grass"),)
    walls: list = ((0, Wall()),)
    bridges: list = ()  # (from, to): the land does not follow the road here
    jumps: list = ()
    pads: list = ()  # (metres, across)
    coins: list = ()  # (from, to, across at from, across at to, count)
    item_boxes: list = ()  # metres: a row across the road
    extra_boxes: list = ()  # metres: more rows, for parties that ask for them
    forced_boxes: list = ()  # (metres, across, weapon id): the only boxes of a time trial
    clocks: list = ()  # (metres, across): more time in a challenge
    collectables: list = ()  # rows like those of coins: the tokens of special events
    triggers: list = ()  # WeaponTrigger
    billboards: list = ()  # (metres, side, distance from the wall)
    cheers: list = ()  # (from, to, volume): where a crowd is heard
    places: list = ()  # (from, to, loop of Sounds/Places, volume): where the music steps back. 40 m apart
    crossings: list = ()  # metres: painted stripes for people on foot
    tunnels: list = ()
    patches: list = ()
    turntables: list = ()
    gravity: list = ()  # (from, to, share of the usual), on straights
    switches: list = ()  # metres: two boost pads that take turns, the idle one barred by lightning
    props: list = ()  # (template of the kit, metres, across): to be knocked away
    crates: list = ()  # (metres, across): they burst, for all players alike
    edge_colour: object = field(default_factory=lambda: YELLOW)
    kerb_colours: tuple = (CORAL, WHITE)


@dataclass
class Obstacle:
    """A hazard that moves to and fro between two (metres, across), or round and round through more."""

    template: str
    way: list
    speed: float
    radius: float
    count: int = 1
    rolls: bool = False


@dataclass
class Volley:
    """Hazards that roll down one of several ways, of (metres, across, height), every so many seconds."""

    template: str
    ways: list
    speed: float
    radius: float
    seconds: float


@dataclass
class CameraRun:
    """Points that the camera flies through, and points that it looks at meanwhile."""

    move: list
    look: list


@dataclass
class TrackSource:
    """The lap starts at the first corner. Shortcuts begin and end on the lap's centre line."""

    name: str
    road: RoadSource
    checkpoints: list
    camera_runs: list
    podium: tuple  # x, z, yaw towards the audience
    land: tuple  # west, south, east, north
    districts: list  # functions that put things on the Stage; the earlier ones get the room
    waters: list = ()  # rectangles like `land`
    shortcuts: list = ()
    obstacles: list = ()
    volleys: list = ()
    climate: Climate = field(default_factory=Climate)
    relief: object = None  # (x, z) -> the height of the land away from the roads; level without
    soil: object = None  # (points, normals) -> the colours of the land; a meadow without
    plain: object = field(default_factory=lambda: GRASS)  # the colour beyond the land
    sky: object = None  # (random) -> what hangs in the sky; the kit's sunny weather without
    sky_effects: list = ()  # templates of the kit that stay round the camera
    # How far the racing line leans from the middle, of the half width. The worst computer drivers stray twice as far,
    # to the wrong side, so this is also how much time they lose.
    line_reach: float = 0.35
