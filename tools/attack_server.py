#!/usr/bin/python3
"""Attacks a server from 127.0.0.2 while two players race from 127.0.0.1, and tells what they notice of it.

    tools/attack_server.py [SECONDS] [SERVER]      60 seconds of build/vantor-server unless given

First they race for a while undisturbed, so that a busy machine isn't taken for a weak server. It starts the server that
it attacks, and everything stays on this machine.
"""
import base64
import http.client
import json
import multiprocessing
import os
import random
import select
import socket
import struct
import sys
import tempfile
import time
from concurrent.futures import ThreadPoolExecutor

import kill_server

HONEST, HOSTILE = "127.0.0.1", "127.0.0.2"
COMMAND, RELAY = 253, 255
MOST_DELAY = 0.05
QUIET_SECONDS, STATES_A_SECOND = 10, 20
TRACK, KART = "City_Speedway", "KART_KART"
BEST_TIMES = f"/highscore/list?leaderboard={TRACK}&filter=&country=&start=0&count=100"


class Player(kill_server.Player):
    """One who gives up after a refusal."""
    address = HONEST

    def public(self):
        return {"Id": self.id, "Username": self.ask("/user/refresh")[1]["User"]["Username"]}


class HostilePlayer(Player):
    address = HOSTILE


class Member:
    """Of a room."""

    def __init__(self, address, port):
        self.socket = socket.create_connection(("127.0.0.1", port), timeout=10, source_address=(address, 0))
        self.socket.setsockopt(socket.IPPROTO_TCP, socket.TCP_NODELAY, 1)
        self.unfinished, self.id, self.room = b"", 0, {}

    def join(self, player, room, **room_data):
        self.command(Room=room, UniqueId=player.guid, ClientData={"User": [player.public()]}, RoomData=room_data)
        while not self.id:
            self.receive()
        return self

    def send(self, payload, kind):
        self.socket.sendall(base64.b64encode(payload) + bytes([kind]))

    def command(self, **members):
        self.send(json.dumps(members, separators=(",", ":")).encode(), COMMAND)

    def tell(self, **data):
        self.command(ID=self.id, ClientData={key: [value] for key, value in data.items()})

    def receive(self):
        """Takes in the room's data, and gives the relays with the time of their arrival."""
        received, relays = self.socket.recv(1 << 20), []
        if not received:
            raise ConnectionError("the server has closed the connection")
        for byte in (COMMAND, RELAY, 254):
            received = received.replace(bytes([byte]), bytes([byte]) + b"\n")
        *frames, self.unfinished = (self.unfinished + received).split(b"\n")
        for frame in frames:
            payload = base64.b64decode(frame[:-1])
            if frame[-1] == RELAY:
                relays.append((time.monotonic(), payload))
            elif frame[-1] == COMMAND:
                command = json.loads(payload)
                self.id = command.get("ClientID", self.id)
                delta = command.get("RoomData", command.get("Room", {}).get("RoomData", {}))
                self.room.update({key: change[-1] for key, change in delta.items() if isinstance(change, list)})
        return relays


class Race:
    """Of two honest players, and of a third who comes from elsewhere."""

    def __init__(self, players, ports):
        self.members = [Member(HONEST, ports["GamePort"]).join(player, "race", max_players=3) for player in players]

    def drive(self, seconds):
        """Both tell each other where they are, as games do. Gives the delays of these states."""
        delays, end, due = [], time.monotonic() + seconds, time.monotonic()
        while time.monotonic() < end:
            if time.monotonic() >= due:
                due += 1 / STATES_A_SECOND
                for member in self.members:
                    member.send(struct.pack("<Iqd", member.id, 0, time.monotonic()) + bytes(45) + b"ITEM_", RELAY)
            sockets = [member.socket for member in self.members]
            for ready in select.select(sockets, [], [], max(due - time.monotonic(), 0))[0]:
                for arrival, payload in self.members[sockets.index(ready)].receive():
                    delays.append(arrival - struct.unpack("<d", payload[12:20])[0])
        return sorted(delays)

    def until(self, key):
        while key not in self.members[0].room:
            self.drive(0.1)
        return self.members[0].room[key]


# What hostile peers do. Each runs in a process of its own until that is ended, and again if the server has thrown it out.

def patch_texts(guests, ports):
    """Long texts, and patches whose place has to be looked for everywhere in them, in vain."""
    player = random.choice(guests)
    for number in range(1000):
        member = Member(HOSTILE, ports["GamePort"]).join(player, f"texts {player.id} {number}")
        member.tell(text="ab" * 20000)
        hunks = [f"@@ -{place},401 +{place},400 @@\n {'ab' * 200}\n-c\n" for place in range(2, 400)]
        for patch in ("".join(hunks), *hunks[:20]):
            member.command(ID=member.id, ClientData={"text": [patch, 0, 2]})
        time.sleep(0.5)


def patch_lists(guests, ports):
    """Thousands of new members, and thousands that change their place."""
    player = random.choice(guests)
    for number in range(1000):
        member = Member(HOSTILE, ports["GamePort"]).join(player, f"lists {number}")
        member.tell(items=list(range(9000)))
        member.command(ID=member.id, ClientData={f"{key:x}": [0] for key in range(17000)})
        moves = {f"_{place}": ["", 8999 - place, 3] for place in range(9000)}
        member.command(ID=member.id, ClientData={"items": {"_t": "a", **moves}})
        time.sleep(0.3)


def grow_fat(guests, ports):
    """Accounts whose data nobody could load, and which look for a league race with as much again."""
    for size in (250000, 47000):
        for player in guests:
            player.ask("/user/save", {"Text": "x" * size})
            player.ask("/highscore/post", {"Leaderboard": TRACK, "Filter": KART, "Score": 40.0, "Metadata": ""})
    for player in guests * 100:
        searching = Member(HOSTILE, ports["MatchmakingPort"])
        user = {"Id": player.id, "Username": "Guest", "UserData": {"Text": "x" * 180000}}
        searching.command(Room="", UniqueId=player.guid, ClientData={"User": [user], "Queue": ["Ranked"]}, RoomData={})
        player.ask(BEST_TIMES)


def ask_together(guests, ports):
    """For the longest list, all at the same moment."""
    with ThreadPoolExecutor(len(guests)) as crowd:
        while True:
            list(crowd.map(lambda player: player.ask(BEST_TIMES), guests))


def begin_accounts(guests, ports):
    """One after the other, long past the limit."""
    while True:
        connection = http.client.HTTPConnection("127.0.0.1", guests[0].server.port, source_address=(HOSTILE, 0))
        connection.request("POST", "/user/login", '{"UserGuid": ""}')
        connection.getresponse().read()


def sit_idle(guests, ports):
    """On as many connections as a server can have, now and then: the other attacks need some, too."""
    while True:
        idle = [socket.create_connection(("127.0.0.1", ports["ChatPort"]), source_address=(HOSTILE, 0))
                for _ in range(900)]
        time.sleep(2)
        for connection in idle:
            connection.close()
        time.sleep(8)


def bear_odd_names(guests, ports):
    """In the record, in rooms, and of rooms, which all players list."""
    player, rooms = random.choice(guests), []
    for number in range(200):
        name = ["", "<size=900>BIG", "\u202eSIHT DAER", "n" * 5000, "a\nb", "\x00"][number % 6]
        player.ask("/user/update", {"Username": name})
        member = Member(HOSTILE, ports["GamePort"])
        user = {"Id": player.id, "Username": name}
        member.command(Room=f"{number} " + "r" * 120, UniqueId=player.guid, ClientData={"User": [user]}, RoomData={})
        rooms.append(Member(HOSTILE, ports["GamePort"]).join(player, f"{number} " + "r" * 120, friendly_name="f" * 900))
        rooms[-1].tell(User={**user, "Username": "x" * 900})
    time.sleep(3600)


ATTACKS = [*[patch_texts] * 4, patch_lists, patch_lists, grow_fat, ask_together, begin_accounts, bear_odd_names,
           sit_idle]


def repeat(attack, guests, ports):
    os.nice(19)  # From another machine it would take none of this one's processors.
    while True:
        try:
            attack(guests, ports)
        except (OSError, ValueError, KeyError, TypeError, http.client.HTTPException):
            time.sleep(0.05)


def what_is_his(player):
    """All that nobody else may change."""
    record = player.ask("/user/refresh")[1]["User"]
    for own in ("LastLogin", "Token", "DailyQuestTimers"):
        record.pop(own, None)
    lists = ["/user/friends", "/user/friends/requests/incoming", "/user/friends/invites"]
    return {"record": record, **{path: player.ask(path)[1] for path in lists}}


def faults_after(race, players, before, quiet, loud):
    faults = []
    if loud[-1] > max(quiet[-1], 0.001) + MOST_DELAY:
        faults.append(f"a state came {1000 * loud[-1]:.0f} ms late")
    results = race.until("Results")
    order = [result["ClientID"] for result in sorted(results, key=lambda each: each["Placement"])]
    if order[:2] != [member.id for member in race.members]:
        faults.append(f"the results are {results}")
    for player, earlier in zip(players, before):
        faults += [f"{what} of {player.id} has changed" for what, now in what_is_his(player).items()
                   if now != earlier[what]]
    return faults


def main(seconds=60, program="build/vantor-server"):
    with tempfile.TemporaryDirectory() as folder:
        server = kill_server.Server(program, folder)
        players = [Player(server, seed) for seed in range(2)]
        ports = players[0].ask("/servers")[1][0]
        before = [what_is_his(player) for player in players]
        # As many as one address may begin in an hour, but for a few.
        guests = [HostilePlayer(server, seed) for seed in range(90)]
        race = Race(players, ports)
        intruder = Member(HOSTILE, ports["GamePort"]).join(guests.pop(), "race")
        for member in (*race.members, intruder):
            member.tell(customReady=True)
        race.until("spawnOrder")
        for member in (*race.members, intruder):
            member.tell(isReady=True)
        race.until("startTime")
        intruder.tell(TotalTime=0.5)
        quiet = race.drive(QUIET_SECONDS + 1)

        attackers = [multiprocessing.Process(target=repeat, args=(attack, guests, ports), daemon=True)
                     for attack in ATTACKS]
        for attacker in attackers:
            attacker.start()
        loud = race.drive(float(seconds))
        started = time.monotonic()
        lists = [players[0].ask(path)[0] for path in
                 ("/servers", "/highscore/rank/list?country=&start=0&count=100", BEST_TIMES)]
        took = time.monotonic() - started
        for member, driven in zip(race.members, (float(seconds), float(seconds) + 1)):
            member.tell(TotalTime=driven)
        intruder.socket.close()
        faults = faults_after(race, players, before, quiet, loud)
        if lists != [200] * 3:
            faults.append(f"the lists answer {lists}")
        for attacker in attackers:
            attacker.terminate()
        server.kill()

    for name, delays in (("undisturbed", quiet), ("attacked", loud)):
        print(f"{name}: {len(delays)} states, half of them within {1000 * delays[len(delays) // 2]:.1f} ms, "
              f"99 % within {1000 * delays[len(delays) * 99 // 100]:.1f} ms, all within {1000 * delays[-1]:.1f} ms")
    print(f"Three lists took {1000 * took:.0f} ms.")
    print("\n".join(faults) or "Race, accounts and lists are as they would have been.")
    return bool(faults)


if __name__ == "__main__":
    sys.exit(main(*sys.argv[1:]))
