"""Chat, friends and teams."""

from drawing import *
from icon_sets.home import person


def bubble(x, y, width, height, tail):
    return rect(x, y, width, height, 10, WHITE) + shape(tail, rounding=1.5)


def words(x, y):
    return "".join(circle(x + 9.5 * i, y, 3.2, BLACK) for i in range(3))


def with_holes(name, body, holes):
    """Black cuts through."""
    return element("mask", rect(0, 0, 64, 64, 0, WHITE) + holes, id=name) + element("g", body, mask=f"url(#{name})")


def friend(sign):
    return with_holes("sign", person(25, 33, 1.08), circle(49, 44, 14, BLACK)) + line(sign, 6.5)


PLAIN = {
    "Bubble": with_holes("words", bubble(7, 10, 50, 35, "M17 42 V57 L32 43 Z"), words(22.5, 27.5)),
    "Chat": (with_holes("gap", bubble(5, 8, 38, 28, "M12 33 V45 L24 35 Z"), rect(18, 20, 45, 34, 13, BLACK))
             + bubble(23, 25, 36, 25, "M52 46 V59 L40 48 Z")),
    "AddFriend": friend("M49 35 V53 M40 44 H58"),
    "RemoveFriend": friend("M40 44 H58"),
    "Send": with_holes("fold", shape("M8 12 L57 32 L8 52 L15 32 Z", rounding=2.5), line("M15 32 H36", 5, BLACK)),
    "Search": circle(27, 27, 16, "none", stroke=WHITE, stroke_width=8) + line("M40 40 L53 53", 10),
    "Edit": with_holes("tip", shape("M42 10 L54 22 L24 52 L10 54 L12 40 Z", rounding=2.5), line("M35 16 L48 29", 4, BLACK)),
    "Leave": line("M33 11 H13 V53 H33", 8) + line("M27 32 H53 M43 20 L55 32 L43 44", 8),
    "Unlocked": line("M21 30 V19 A11 11 0 0 1 42 15", 7) + rect(12, 28, 40, 29, 7, WHITE),
    "Promote": line("M15 32 L32 16 L49 32 M15 50 L32 34 L49 50", 9),
    "Demote": line("M15 14 L32 30 L49 14 M15 32 L32 48 L49 32", 9),
    "Copy": with_holes("back", rect(9, 8, 33, 38, 7, WHITE), rect(18, 15, 41, 46, 10, BLACK)) + rect(23, 20, 32, 37, 7, WHITE),
}
