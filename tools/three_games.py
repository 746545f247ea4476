#!/usr/bin/python3
"""Plays three games on one server by presses alone, until all three race in one room.

    tools/three_games.py [FOLDER]      where the programs are: build/ unless given

Ada invites Ben to her custom race as a friend, while he sits in a lobby of his own, and Cleo by their team's chat. It
fails if the three aren't together within 25 seconds, or don't all reach the finish.
"""
import json
import os
import sqlite3
import subprocess
import sys
import tempfile
import time
from contextlib import closing
from pathlib import Path

LONGEST_WAIT = 25
LESSONS = ["tutorial_adventure_shown", "tutorial_shop_shown", "tutorial_trophy_road_shown",
           "tutorial_enter_a_team_shown", "tutorial_custom_shown"]
# What home may show first.
NOTICES = ["LeagueUp/Ok", "LeagueUp/ToNewTrack", "TrackUnlocked/Ok", "DailyRewardPopup/Answers/Claim", "NextCard",
           "ChestOpen/Claim", "BundlePopup/Close", "DualBundlePopup/Close", "BundleFullPopup/Close",
           "ZestPassFullPopup/Close", "TopBar/Back"]


def press(name, *meanwhile, timeout=120, **more):
    return {"press": name, "meanwhile": list(meanwhile), "timeout": timeout, **more}


def press_at_home(name):
    return press("Home/" + name, *NOTICES)


def open_room():
    return [press_at_home("CustomRace"), press("Rooms/Create"), press("RoomSettings/Confirm")]


def race():
    return [{"waitForText": "3/6", "timeout": LONGEST_WAIT}, press("Lobby/Ready", after=1),
            {"waitForScene": "City_Speedway"}, press("Finish/Continue", timeout=600)]


def scripts(bens_number):
    return {
        "Ada": [press_at_home("Teams"), press("TeamSearch/Create"), press("CreateClanPopup/Create"),
                {"waitFor": "TeamHome/Chat"},
                press_at_home("Friends"), press("Add/Field"), {"type": str(bens_number)}, press("Add/Ask"),
                {"waitFor": "FriendRow", "timeout": 120}, {"key": "Escape"},
                press_at_home("Teams"), press("TeamHome/Members"), {"waitForText": "Cleo", "timeout": 120},
                *open_room(),
                press("Lobby/InviteFriends"), press("FriendRow/Invite"), {"key": "Escape", "after": 1},
                press("Lobby/InviteTeam"), *race()],
        "Ben": [press_at_home("Friends"), press("RequestsTab"), press("RequestRow/Accept"),
                {"key": "Escape", "after": 1},
                *open_room(), press("Invitation/Join"), *race()],
        "Cleo": [press_at_home("Teams"), press("Container0/Plate", "TeamSearch/Search", pause=12),
                 press("TeamProfile/Join"), press("TeamHome/Chat"), press("RaceInvite/Join"), *race()]}


class Server:
    def __init__(self, build, folder):
        self.command = [build + "/vantor-server", "--data", folder, "--port", "0"]
        # Where the games find what their requests are signed with.
        self.environment = {**os.environ, "XDG_DATA_HOME": folder}
        self.start()

    def start(self):
        self.process = subprocess.Popen(self.command, stdout=subprocess.PIPE, text=True,
                                        env=self.environment)
        self.port = int(self.process.stdout.readline().split(":")[1])

    def stop(self):
        self.process.terminate()
        self.process.wait()


def main(build="build"):
    with tempfile.TemporaryDirectory() as top:
        server = Server(build, top + "/server")

        def play(name, script):
            folder = Path(top, name)
            folder.mkdir(exist_ok=True)
            (folder / "script.json").write_text(json.dumps(script))
            with open(folder / "log", "a") as log:
                return subprocess.Popen(
                    [build + "/vantor", "--unseen", "--scene", "mainmenu", "--drive", "computer", "--log",
                     "--server", f"127.0.0.1:{server.port}", "--data", folder, "--script", folder / "script.json"],
                    stdout=log, stderr=log, env=server.environment)

        # They have raced some evenings before this one.
        names = list(scripts(0))
        for name in names:
            play(name, [{"waitFor": "LeagueRace"}]).wait()
            settings = Path(top, name, "settings.json")
            settings.write_text(json.dumps(json.loads(settings.read_text()) | dict.fromkeys(LESSONS, 1)))
        server.stop()
        with closing(sqlite3.connect(top + "/server/players.sqlite")) as database, database:
            ids = [row[0] for row in database.execute("SELECT id FROM players ORDER BY id")]
            for player, name in zip(ids, names):
                database.execute("UPDATE players SET record = json_set(record, '$.Username', ?, '$.SkillRating', 100, "
                                 "'$.Balances[1].Amount', 100) WHERE id = ?", (name, player))
        server.start()

        games = {name: play(name, script) for name, script in scripts(ids[names.index("Ben")]).items()}
        failed = []
        while not failed and any(game.poll() is None for game in games.values()):
            time.sleep(0.5)
            failed = [name for name, game in games.items() if game.poll()]
        for game in games.values():
            game.kill()
        server.stop()
        for name in failed:
            log = Path(top, name, "log").read_text().splitlines()
            print(f"{name}:", *(line for line in log if "error:" in line), sep="\n")
        print("Not all three raced together." if failed else "The three raced in one room.")
        return bool(failed)


if __name__ == "__main__":
    sys.exit(main(*sys.argv[1:]))
