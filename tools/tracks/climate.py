"""A track's light and air. The defaults are a sunny day."""

from dataclasses import dataclass

from model import rotation


@dataclass(frozen=True)
class Climate:
    """Lights are factors on colours as they are stored; each is red, green and blue."""

    sun_yaw: float = 55
    sun_pitch: float = 48
    sunlit: tuple = (1.06, 1.03, 0.98)  # level ground in the open
    sky_light: tuple = (0.64, 0.69, 0.84)  # shade that faces up
    ground_light: tuple = (1.0, 0.86, 0.84)  # shade that faces down
    zenith: str = "#2488F5"
    haze: str = "#CDEBFF"
    haze_reach: tuple = (90, 1300)

    @property
    def to_sun(self):
        return -rotation(self.sun_yaw, self.sun_pitch) @ (0, 0, 1)
