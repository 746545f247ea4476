"""The eight karts. Each is seen from behind for most of a race, so that is where their character lies."""

from kart_pieces import *


def kart():
    """The plain go-kart that everybody starts with: pods, a bare engine and two trumpets."""
    seat, front, rear = (0, 0.42, -0.1), Axle(0.6, 0.68, 0.25, 0.27), Axle(0.61, -0.66, 0.31, 0.38)
    exhausts = Exhaust((0.25, 0.62, -1.17), up=16, out=6, size=1.15).paired()
    shapes = [
        hull([(-0.86, 0.36, 0.13, 0.36), (0.3, 0.38, 0.11, 0.33)], MAIN),
        hull([(0.36, 0.31, 0.13, 0.62), (0.62, 0.33, 0.12, 0.56), (0.9, 0.3, 0.12, 0.42), (1.02, 0.24, 0.13, 0.33)], MAIN, TRIM),
        hull([(-0.25, 0.17, 0.12, 0.44), (0.05, 0.19, 0.11, 0.42), (0.32, 0.14, 0.12, 0.32)], MAIN, belt=ACCENT).move(x=0.52).paired(),
        hoop([(0.66, 0.2, 0.98), (0.5, 0.2, 1.1)], 0.09, ACCENT, 0.2),
        hoop([(0.66, 0.25, -1.0), (0.56, 0.25, -1.1)], 0.075, ACCENT),
        box((0.62, 0.3, 0.16), MAIN, 0.05).move(y=0.36, z=-0.98),
        badge(0.14).turn(x=8).move(y=0.42, z=-1.11),
        badge(0.15).turn(x=62, y=180).move(y=0.515, z=0.77),
        lamp(0.075, RED_LAMP, DARK).move(0.38, 0.36, -1.08).paired(),
        head_lamp(0.085).move(0.27, 0.42, 0.96).paired(),
        engine().move(y=0.48, z=-0.7),
        cockpit(seat, ACCENT),
        axles(front, rear),
        *(pipe(exhaust) for exhaust in exhausts),
    ]
    return Design(shapes, front, rear, "star", "road", seat, exhausts)


def hotrod():
    """A long bonnet with a blower, a round tail and rear tyres far too big for it."""
    seat, front, rear = (0, 0.54, -0.3), Axle(0.55, 0.84, 0.24, 0.22), Axle(0.62, -0.62, 0.4, 0.42)
    exhausts = Exhaust((0.3, 0.84, -1.16), up=30, out=10).paired()
    blower = along_z([(0.06, -0.12), (0.075, 0.12), (0.055, 0.12), (0, 0.1)], CHROME, 8).paint(RED_LAMP, lambda c: c.z > 0.1 and c.length < 0.125)
    shapes = [
        hull([(-1.0, 0.28, 0.3, 0.58), (-0.85, 0.38, 0.22, 0.72), (-0.55, 0.41, 0.18, 0.74), (0.1, 0.39, 0.16, 0.66), (0.3, 0.31, 0.15, 0.64), (0.95, 0.25, 0.14, 0.56)], MAIN, ACCENT, TRIM),
        well(seat, 0.36, 0.7),
        windscreen(0.3, 0.16).move(y=0.69, z=0.36),
        box((0.46, 0.52, 0.12), CHROME, 0.05).warp(lambda p: (p.x * (1 + 0.5 * p.y), p.y, p.z - 0.2 * p.y)).move(y=0.38, z=1.02),
        join(box((0.05, 0.36, 0.04), SOOT).turn(x=-11).move(x, 0.38, 1.07) for x in (-0.1, 0, 0.1)),
        box((0.3, 0.18, 0.36), STEEL, 0.04).move(y=0.65, z=0.64),
        join(blower.move(x, 0.79, 0.68) for x in (-0.08, 0.08)),
        join(tube([(0.24, 0.5, z), (0.4, 0.47, z - 0.04), (0.47, 0.3, z - 0.16)], 0.042, CHROME, caps=False) for z in (0.28, 0.42, 0.56)).paired(),
        tube([(0.47, 0.27, 0.48), (0.47, 0.27, -0.2)], 0.065, CHROME).paired(),
        head_lamp(0.11).move(0.34, 0.56, 1.04).paired(),
        hoop([(0.42, 0.27, -0.95), (0.36, 0.27, -1.1)], 0.05, CHROME),
        badge(0.14).turn(x=12).move(y=0.47, z=-1.09),
        lamp(0.075, RED_LAMP).move(0.26, 0.48, -1.07).paired(),
        cockpit(seat, ACCENT),
        axles(front, rear),
        *(pipe(exhaust, 0.46) for exhaust in exhausts),
    ]
    return Design(shapes, front, rear, "dish", "road", seat, exhausts)


def buggy():
    """A tall little truck on knobbly tyres, with lamps on its roll bar and a spare wheel."""
    seat, front, rear = (0, 0.7, -0.12), Axle(0.6, 0.7, 0.36, 0.36), Axle(0.6, -0.68, 0.36, 0.38)
    exhausts = Exhaust((0.3, 0.4, -1.12), up=6, out=4, size=0.9).paired()
    guard = mudguard(0.47, 0.38, MAIN, ACCENT)
    spare = along_z([(0.25, 0.14), (0.27, 0.1), (0.27, 0.03), (0.23, -0.02), (0.16, 0)], DARK, 12, caps=False)
    shapes = [
        hull([(-0.92, 0.44, 0.44, 0.86), (0.3, 0.44, 0.4, 0.82), (0.42, 0.42, 0.4, 0.9), (0.95, 0.4, 0.44, 0.82)], MAIN, TRIM, outline=BOXY_SECTION),
        well(seat, 0.38, 0.85),
        box((0.5, 0.2, 1.7), DARK).move(y=0.36),
        guard.move(0.58, 0.38, -0.68).paired(),
        guard.move(0.58, 0.37, 0.7).paired(),
        hoop([(0.42, 0.8, -0.66), (0.4, 1.2, -0.56)], 0.05, DARK),
        lamp(0.08, AMBER_LAMP, DARK).move(0.3, 1.3, -0.62).paired(),
        windscreen(0.38, 0.17).move(y=0.92, z=0.5),
        hoop([(0.4, 0.42, 1.0), (0.36, 0.44, 1.14)], 0.065, CHROME),
        box((0.34, 0.2, 0.04), SOOT).move(y=0.64, z=1.0),
        head_lamp(0.1, TRIM).move(0.28, 0.66, 1.04).paired(),
        (spare + badge(0.17)).turn(x=10).move(y=0.78, z=-1.1),
        box((0.11, 0.22, 0.06), RED_LAMP, 0.02).move(0.35, 0.68, -0.98).paired(),
        cockpit(seat),
        axles(front, rear),
        *(pipe(exhaust) for exhaust in exhausts),
    ]
    return Design(shapes, front, rear, "steel", "knobbly", seat, exhausts)


def sport():
    """A low wedge for drifting, with wide arches, a band of light and a big wing."""
    seat, front, rear = (0, 0.46, -0.1), Axle(0.62, 0.68, 0.26, 0.28), Axle(0.62, -0.64, 0.29, 0.36)
    exhausts = Exhaust((0.28, 0.29, -1.16), up=6, size=1.05).paired()
    shapes = [
        hull([(-0.98, 0.5, 0.24, 0.62), (-0.6, 0.5, 0.14, 0.66), (-0.1, 0.54, 0.12, 0.58), (0.45, 0.48, 0.12, 0.58), (0.85, 0.48, 0.12, 0.44), (1.08, 0.42, 0.13, 0.28)], MAIN, TRIM, ACCENT),
        hull([(-0.98, 0.17, 0.44, 0.62), (-0.7, 0.23, 0.54, 0.72), (-0.45, 0.21, 0.5, 0.68), (-0.2, 0.15, 0.16, 0.5), (0.25, 0.12, 0.13, 0.3)], MAIN).move(x=0.56).paired(),
        hull([(0.42, 0.14, 0.42, 0.56), (0.68, 0.19, 0.5, 0.64), (0.95, 0.16, 0.36, 0.52)], MAIN).move(x=0.54).paired(),
        well(seat, 0.36, 0.6),
        windscreen(0.36, 0.16).move(y=0.58, z=0.54),
        wing(1.36, 0.34, ACCENT, MAIN, 0.22).move(y=0.88, z=-0.98),
        plate([(0.12, 0), (-0.06, 0.26), (-0.2, 0.26), (-0.06, 0)], 0.05, DARK, 0).move(0.3, 0.62, -0.86).paired(),
        box((0.5, 0.09, 0.06), RED_LAMP, 0.02).move(0.43, 0.53, -1.03).paired(),
        badge(0.13).move(y=0.48, z=-1.07),
        box((0.86, 0.16, 0.24), DARK, 0.04).move(y=0.22, z=-0.96),
        box((1.24, 0.06, 0.26), ACCENT, 0.025).move(y=0.13, z=1.04),
        box((0.22, 0.08, 0.08), HEAD_LAMP, 0.025).turn(x=-20).move(0.54, 0.45, 0.99).paired(),
        cockpit(seat),
        *(pipe(exhaust) for exhaust in exhausts),
    ]
    return Design(shapes, front, rear, "gold", "road", seat, exhausts)


def dirt():
    """A dune runner: a small tub in a cage, long springs, frog's eyes and a pennant."""
    seat, front, rear = (0, 0.6, -0.06), Axle(0.6, 0.76, 0.28, 0.24), Axle(0.63, -0.68, 0.38, 0.38)
    exhausts = Exhaust((0.13, 0.92, -1.14), up=34, out=6).paired()
    shapes = [
        hull([(-0.5, 0.36, 0.3, 0.78), (-0.1, 0.42, 0.24, 0.72), (0.42, 0.37, 0.24, 0.74), (0.8, 0.27, 0.28, 0.6), (1.0, 0.18, 0.32, 0.48)], MAIN, TRIM, ACCENT),
        well(seat, 0.35, 0.73),
        bar([(0.3, 0.36, -1.06), (0.4, 1.06, -0.52), (0.44, 0.82, 0.3), (0.3, 0.5, 0.8)], 0.045, ACCENT, 0.2).paired(),
        tube([(-0.38, 0.97, -0.56), (0.38, 0.97, -0.56)], 0.045, ACCENT, caps=False),
        hoop([(0.34, 0.34, -0.5), (0.33, 0.34, -1.08)], 0.05, ACCENT),
        engine(MAIN).move(y=0.5, z=-0.78),
        box((0.5, 0.26, 0.1), MAIN, 0.04).move(y=0.48, z=-1.02),
        badge(0.14).turn(x=8).move(y=0.5, z=-1.11),
        lamp(0.075, RED_LAMP, DARK).move(0.29, 0.56, -1.04).paired(),
        head_lamp(0.12, MAIN).move(0.23, 0.72, 0.86).paired(),
        hoop([(0.2, 0.32, 0.9), (0.26, 0.36, 1.14)], 0.045, ACCENT),
        tube([(0.4, 0.95, -0.58), (0.44, 1.4, -0.66), (0.48, 1.75, -0.82)], 0.016, WHITE, 4),
        prism([(0, 0.13), (0, -0.13), (0.4, 0)], 0.02, ACCENT).turn(z=-8, y=50).move(0.47, 1.62, -0.77),
        cockpit(seat),
        axles(front, rear),
        *(pipe(exhaust, 0.44) for exhaust in exhausts),
    ]
    return Design(shapes, front, rear, "spokes", "knobbly", seat, exhausts, sprung=True)


def quad():
    """A square-jawed muscle car with twin stripes, a scoop and a duck's tail."""
    seat, front, rear = (0, 0.58, -0.2), Axle(0.6, 0.7, 0.28, 0.28), Axle(0.63, -0.62, 0.35, 0.4)
    exhausts = Exhaust((0.33, 0.3, -1.18), up=5, size=1.1).paired()
    sections = [(-0.98, 0.56, 0.36, 0.8), (-0.62, 0.6, 0.3, 0.8), (-0.2, 0.55, 0.17, 0.7), (0.35, 0.54, 0.16, 0.68), (0.7, 0.57, 0.2, 0.68), (1.02, 0.54, 0.2, 0.6)]
    shapes = [
        hull(sections, MAIN, beside_stripe=TRIM, outline=BOXY_SECTION),
        well(seat, 0.38, 0.74),
        windscreen(0.42, 0.18).move(y=0.7, z=0.42),
        box((0.34, 0.14, 0.36), ACCENT, 0.04).move(y=0.71, z=0.72),
        box((0.26, 0.06, 0.02), SOOT).move(y=0.725, z=0.9),
        box((1.14, 0.06, 0.26), ACCENT, 0.025).turn(x=28).move(y=0.85, z=-0.98),
        box((0.98, 0.22, 0.04), DARK).move(y=0.6, z=-1.025),
        join(lamp(0.08, RED_LAMP, depth=0.04).move(x, 0.6, -1.07) for x in (0.24, 0.41)).paired(),
        badge(0.125).move(y=0.6, z=-1.08),
        hoop([(0.58, 0.43, -0.92), (0.54, 0.43, -1.06)], 0.055, CHROME),
        hoop([(0.58, 0.25, 0.98), (0.52, 0.25, 1.1)], 0.06, CHROME),
        box((0.94, 0.2, 0.04), SOOT).move(y=0.43, z=1.07),
        lamp(0.09, HEAD_LAMP, depth=0.04).turn(y=180).move(0.37, 0.43, 1.11).paired(),
        cockpit(seat),
        axles(rear),
        *(pipe(exhaust, 0.5) for exhaust in exhausts),
    ]
    return Design(shapes, front, rear, "steel", "road", seat, exhausts)


def formula():
    """An open-wheeler: needle nose, side pods and wings at both ends."""
    seat, front, rear = (0, 0.42, -0.12), Axle(0.62, 0.68, 0.26, 0.3), Axle(0.61, -0.7, 0.32, 0.42)
    exhausts = Exhaust((0.17, 0.5, -1.14), up=10, out=4).paired()
    arms = join(tube([(0.15, 0.32, z), (0.52, 0.27, 0.68)], 0.025, DARK, 4, caps=False) for z in (0.48, 0.86))
    shapes = [
        hull([(-0.95, 0.2, 0.18, 0.42), (-0.55, 0.3, 0.12, 0.7), (-0.3, 0.35, 0.11, 0.56), (0.35, 0.3, 0.12, 0.56), (0.75, 0.18, 0.16, 0.44), (1.16, 0.1, 0.17, 0.28)], MAIN, TRIM),
        well(seat, 0.32, 0.56),
        hull([(-0.5, 0.1, 0.12, 0.3), (-0.2, 0.2, 0.11, 0.46), (0.2, 0.2, 0.11, 0.48)], ACCENT, TRIM).move(x=0.44).paired(),
        box((0.22, 0.16, 0.02), SOOT).move(0.46, 0.3, 0.255).paired(),
        wing(1.3, 0.3, ACCENT, MAIN, 0.16).move(y=0.15, z=1.1),
        wing(1.1, 0.4, MAIN, ACCENT, 0.36).move(y=0.84, z=-0.96),
        plate([(0.2, 0), (0.02, 0.46), (-0.16, 0.46), (-0.06, 0)], 0.06, DARK, 0).move(y=0.38, z=-0.9),
        badge(0.115).move(y=0.69, z=-1.08),
        box((0.72, 0.1, 0.3), DARK, 0.03).turn(x=12).move(y=0.19, z=-0.95),
        box((0.16, 0.12, 0.08), RED_LAMP, 0.025).move(y=0.3, z=-1.06),
        badge(0.11).turn(x=70, y=180).move(y=0.5, z=0.62),
        arms.paired(),
        cockpit(seat, ACCENT, 0.46),
        axles(rear),
        *(pipe(exhaust) for exhaust in exhausts),
    ]
    return Design(shapes, front, rear, "spokes", "road", seat, exhausts)


def rocket():
    """A fairground rocket on wheels, with fins and one great nozzle."""
    seat, front, rear = (0, 0.67, -0.06), Axle(0.56, 0.66, 0.24, 0.24), Axle(0.64, -0.58, 0.31, 0.34)
    exhausts = [Exhaust((0, 0.53, -1.22), up=4, size=2.3)]
    profile = [(0.26, -0.9), (0.33, -0.72), (0.365, -0.56), (0.41, -0.15), (0.39, 0.35), (0.35, 0.58), (0.31, 0.74), (0.2, 1.02), (0.08, 1.2), (0, 1.24)]
    body = along_z(profile, MAIN, 14).paint(ACCENT, lambda c: c.z > 0.74).paint(TRIM, lambda c: 0.58 < c.z < 0.74 or -0.72 < c.z < -0.56)
    fin = plate([(-0.2, 0.3), (-0.66, 0.72), (-1.16, 0.82), (-1.08, 0.5), (-0.88, 0.22)], 0.1, ACCENT, 0.028)
    fin += ball(0.065, RED_LAMP, 8, 4).move(y=0.82, z=-1.16)
    shapes = [
        body.scale(1, 0.88, 1).move(y=0.5),
        well(seat, 0.32, 0.83),
        windscreen(0.26, 0.15).move(y=0.83, z=0.55),
        fin.turn(z=-44).move(y=0.5).paired(),
        badge(0.15).turn(y=-90).move(0.42, 0.5, 0.05),
        badge(0.15).turn(y=90).move(-0.42, 0.5, 0.05),
        along_z([(0.26, -0.98), (0.3, -0.95), (0.3, -0.88), (0.26, -0.85)], BRASS, 14).move(y=0.51),
        along_z([(0.15, -1.155), (0, -1.17)], AMBER_LAMP, 10).move(y=0.525),
        hull([(-0.2, 0.08, 0.16, 0.3), (0.1, 0.11, 0.14, 0.36), (0.3, 0.06, 0.18, 0.28)], ACCENT).move(x=0.46).paired(),
        cockpit(seat, ACCENT, 0.46),
        axles(front, rear),
        pipe(exhausts[0], 0.36),
    ]
    return Design(shapes, front, rear, "turbine", "road", seat, exhausts)


DESIGNS = {design.__name__.capitalize(): design for design in (kart, hotrod, buggy, sport, dirt, quad, formula, rocket)}
