"""The four cups. A map's x counts from the middle of the screen, whose right third the level's board covers."""

from terms import (BOOSTS, CANYON, CITY, EXPLOSIVES, FASTEST_LAP, FINISH, GHOST, IN_TIME, MAYHEM, MINES, MOON,
                   ONLY_BOLTS, PEAK, QUARRY, ROCKETS, WIN, Cup, Level, Star, bend, bolts, chest, drift, drift_boosts,
                   hits, jumps, level, lock, purple_boosts, road, top)

DASH = Star("Dash", "Bunny", "KART_KART", 1, grade=2)
MAYOR = Star("Mayor Hopper", "Frog", "KART_HOTROD", 4, grade=3.5, is_boss=True)
EMBER = Star("Ember", "Dragon", "KART_DIRT", 0, grade=4.5)
SHERIFF = Star("Sheriff Longhorn", "Bull", "KART_QUAD", 4, grade=5.5, is_boss=True)
FINN = Star("Finn", "Shark", "KART_SPORT", 1, grade=5)
FROST = Star("Old Frost", "Bear", "KART_BUGGY", 2, grade=7.5, is_boss=True)
VIXEN = Star("Vixen", "Fox", "KART_FORMULA", 0, grade=9.5)
ZERO = Star("Unit Zero", "Robot", "KART_ROCKET", 4, grade=10, is_boss=True)
STARS = [DASH, MAYOR, EMBER, SHERIFF, FINN, FROST, VIXEN, ZERO]

CITY_CUP = Cup("City", "Sky", trophies=0, levels=[
    Level("WELCOME", "RACE", CITY, (top(3), bolts(20), drift(300)), [1, 1, 1, 1, 2]),
    Level("SUGAR_RUSH", "BOOST", CITY, (top(3), jumps(2), drift_boosts(4)), [1, 1, 1, 2, 2], drops=BOOSTS),
    Level("RUSH_HOUR", "CLOCKS", CITY, (IN_TIME, bolts(15), drift(400)), laps=1, seconds=28),
    Level("DAY_TRIP", "RACE", CANYON, (top(3), WIN, bolts(30)), [1, 1, 2, 2, 2]),
    Level("HARE", "DUEL", CITY, (WIN, FASTEST_LAP, drift_boosts(5)), [DASH], mirrored=True),
    Level("SUNDAY_DRIVER", "GHOST", CITY, (GHOST, bolts(35), purple_boosts(1)), ghost="Easy",
          drops=ONLY_BOLTS),
    Level("FIREWORKS", "BATTLE", CANYON, (hits(1), top(3), hits(3)), [1, 1, 2, QUARRY, QUARRY, QUARRY], drops=ROCKETS,
          unarmed_rivals=["ROCKETX3"]),
    Level("MAYOR", "BOSS", CITY, (WIN, hits(2), FASTEST_LAP), [1, 2, 2, MAYOR], laps=3),
], map=road(
    level(1, -380, 130), bend(-200, 150), level(2, -40, 250), bend(-150, 370),
    level(3, -320, 440, branch=road(bend(-480, 470), level(4, -530, 610), chest("1_1", -500, 790))),
    bend(-260, 590), lock(5, -140, 660),
    level(5, -20, 790, branch=road(bend(90, 900), level(6, 80, 1030), chest("1_2", 70, 1210))),
    bend(-170, 900), level(7, -330, 1000), bend(-430, 1120), lock(11, -360, 1240), level(8, -190, 1350),
    chest("1_3", -380, 1480)))

CANYON_CUP = Cup("Canyon", "Coral", trophies=200, levels=[
    Level("GOLD_RUSH", "PURE", CANYON, (bolts(25), top(3), bolts(38)), [2, 2, 3, 3, 3], drops=ONLY_BOLTS),
    Level("DUST_DEVIL", "DRIFT", CANYON, (IN_TIME, drift(600), drift_boosts(3)), laps=1, seconds=26),
    Level("POWDER_KEG", "BATTLE", CANYON, (top(3), hits(2), bolts(40)), [2, 3, 3, 4, QUARRY], drops=EXPLOSIVES),
    Level("OPEN_ROAD", "ONLINE", "", (FINISH, top(3), bolts(25))),
    Level("HIGH_NOON", "DUEL", CANYON, (WIN, bolts(18), hits(1)), [EMBER], laps=1, drops=ROCKETS, no_start_boost=True),
    Level("MIRAGE", "GHOST", CANYON, (GHOST, drift(900), bolts(38)), ghost="Hard", drops=ONLY_BOLTS),
    Level("STAMPEDE", "BOOST", CITY, (top(3), WIN, drift_boosts(6)), [3, 3, 3, 4, 4, 4, 5], mirrored=True,
          drops=BOOSTS),
    Level("SHERIFF", "BOSS", CANYON, (WIN, purple_boosts(2), FASTEST_LAP), [3, 3, 4, SHERIFF], laps=3, mirrored=True),
], map=road(
    level(1, -10, 130), bend(-170, 190), level(2, -350, 190), bend(-490, 280),
    level(3, -400, 420, branch=road(bend(-230, 410), level(4, -60, 440), chest("2_1", 90, 560))),
    bend(-440, 560), lock(5, -350, 670),
    level(5, -180, 760, branch=road(bend(-330, 870), level(6, -490, 960), chest("2_2", -520, 1140))),
    bend(-20, 820), level(7, 60, 960), bend(-10, 1090), lock(12, -150, 1170), level(8, -240, 1340),
    chest("2_3", -40, 1480)))

AURORA_CUP = Cup("Aurora", "Teal", trophies=600, levels=[
    Level("FIRST_SNOW", "RACE", PEAK, (top(3), drift(1000), WIN), [4, 4, 5, 5, 5]),
    Level("SKI_JUMP", "BOOST", PEAK, (jumps(2), WIN, bolts(48)), [4, 5, 5, 5, 6], laps=3, drops=BOOSTS),
    Level("FIGURE_SKATING", "DRIFT", PEAK, (IN_TIME, purple_boosts(2), drift(1150)), mirrored=True, seconds=12),
    Level("LAST_TRAIN", "CLOCKS", CANYON, (IN_TIME, drift_boosts(3), bolts(22)), laps=1, mirrored=True, seconds=30),
    Level("THIN_ICE", "DUEL", PEAK, (WIN, FASTEST_LAP, bolts(40)), [FINN], drops=MINES),
    Level("WHITE_LADY", "GHOST", PEAK, (GHOST, purple_boosts(3), bolts(36)), ghost="Hard", drops=ONLY_BOLTS),
    Level("SNOWBALL_FIGHT", "BATTLE", PEAK, (hits(2), top(3), hits(4)), [5, 5, 6, 6, QUARRY, QUARRY, QUARRY],
          mirrored=True, drops=ROCKETS),
    Level("OLD_FROST", "BOSS", PEAK, (WIN, GHOST, drift_boosts(8)), [4, 5, 5, FROST], ghost="Medium"),
], map=road(
    level(1, -470, 130), bend(-300, 190), level(2, -120, 190), bend(30, 270),
    level(3, -80, 410, branch=road(bend(50, 510), level(4, 90, 650), chest("3_1", 60, 830))),
    bend(-260, 430), lock(6, -410, 490),
    level(5, -340, 670, branch=road(bend(-480, 780), level(6, -520, 930), chest("3_2", -500, 1110))),
    bend(-190, 770), level(7, -210, 940), bend(-110, 1070), lock(13, -10, 1170), level(8, -150, 1330),
    chest("3_3", -340, 1480)))

MOON_CUP = Cup("Moon", "Indigo", trophies=1000, levels=[
    Level("SMALL_STEP", "RACE", MOON, (top(3), jumps(2), WIN), [7, 7, 8, 8, 8]),
    Level("THIN_AIR", "CLOCKS", MOON, (IN_TIME, drift(1000), bolts(36)), seconds=48),
    Level("PURPLE_HEAT", "PURE", PEAK, (purple_boosts(2), top(2), FASTEST_LAP), [6, 7, 7, 8, 8], laps=3,
          drops=ONLY_BOLTS),
    Level("ORBIT", "DRIFT", MOON, (IN_TIME, drift(1000), drift_boosts(4)), mirrored=True, seconds=20),
    Level("DARK_SIDE", "DUEL", MOON, (WIN, FASTEST_LAP, drift_boosts(5)), [VIXEN], mirrored=True, drops=BOOSTS),
    Level("ECLIPSE", "GHOST", MOON, (GHOST, drift(1100), bolts(37)), ghost="Hidden", drops=ONLY_BOLTS),
    Level("ALL_STARS", "BATTLE", CITY, (top(3), hits(3), WIN), [DASH, MAYOR, EMBER, SHERIFF, FINN, FROST, VIXEN],
          laps=3, mirrored=True, drops=MAYHEM),
    Level("UNIT_ZERO", "BOSS", MOON, (WIN, FASTEST_LAP, hits(3)), [8, 8, 9, ZERO], laps=3),
], map=road(
    level(1, -200, 130), bend(-40, 170), level(2, 60, 300), bend(-40, 420),
    level(3, -210, 430, branch=road(bend(-360, 350), level(4, -510, 410), chest("4_1", -520, 600))),
    bend(-310, 550), lock(6, -260, 690),
    level(5, -100, 780, branch=road(bend(50, 760), level(6, 100, 910), chest("4_2", 60, 1090))),
    bend(-210, 910), level(7, -390, 950), bend(-500, 1070), lock(14, -420, 1210), level(8, -230, 1310),
    chest("4_3", -60, 1480)))

CUPS = [CITY_CUP, CANYON_CUP, AURORA_CUP, MOON_CUP]
