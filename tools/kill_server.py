#!/usr/bin/python3
"""Kills a server again and again while teams are founded, joined, left and given parts, and checks every sum.

    tools/kill_server.py [KILLS] [SERVER]      200 kills of build/vantor-server unless given

Each player sends a request until it is answered, as the game does, so what was done can be counted by the answers.
"""
import hashlib
import http.client
import json
import os
import random
import signal
import sqlite3
import subprocess
import sys
import tempfile
import threading
import time
from collections import Counter
from contextlib import closing

PLAYERS, GEMS, COPIES, PRICE = 12, 100000, 100000, 30
PARTS = ["PART_ENGINE", "PART_STEERING"]
STOCK = [{"Name": name, "Count": COPIES, "UsedCount": 0} for name in PARTS]


class Server:
    def __init__(self, program, folder):
        # Not one that the system gives to connections: a client that asks for a dead server could be given its port.
        self.program, self.folder, self.port = program, folder, random.randrange(20000, 32000)
        self.database = os.path.join(folder, "players.sqlite")
        self.start()

    def start(self):
        command = [self.program, "--data", self.folder, "--port", str(self.port)]
        self.process = subprocess.Popen(command, stdout=subprocess.PIPE, text=True,
                                        env={**os.environ, "XDG_DATA_HOME": self.folder})
        self.port = int(self.process.stdout.readline().split(":")[1])

    def kill(self):
        self.process.send_signal(signal.SIGKILL)
        self.process.wait()

    def query(self, statement, values=()):
        with closing(sqlite3.connect(self.database)) as connection, connection:
            return connection.execute(statement, values).fetchall()

    def salt(self):
        with open(os.path.join(self.folder, "vantor", "signing-salt")) as file:
            return file.read().strip()


class Player:
    address = "127.0.0.1"

    def __init__(self, server, seed):
        self.server, self.random, self.count = server, random.Random(seed), 0
        self.clan = 0
        self.done, self.gained = Counter(), Counter()
        self.guid = self.token = ""
        record = self.ask("/user/login", {"UserGuid": ""})[1]["User"]
        self.id, self.guid, self.token = record["Id"], record["UserGuid"], record["Token"]

    def ask(self, path, body=None):
        """Again and again with the same signature, until there is an answer."""
        self.count += 1
        text = json.dumps(body) if body is not None else ""
        signed = f"{self.server.salt()}{self.guid}{self.token}{self.count}{path}{text}"
        header = {"UserGuid": self.guid, "GoogleId": "", "Token": self.token, "Timestamp": self.count,
                  "Hash": hashlib.sha1(signed.encode()).hexdigest()}
        while True:
            try:
                connection = http.client.HTTPConnection("127.0.0.1", self.server.port, timeout=10,
                                                        source_address=(self.address, 0))
                connection.request("GET" if body is None else "POST", path, text, {"authorization": json.dumps(header)})
                reply = connection.getresponse()
                answer = reply.read()
                return reply.status, json.loads(answer) if reply.status == 200 else answer.decode()
            except (OSError, http.client.HTTPException):
                self.done["resends"] += 1
                time.sleep(0.01)

    def act(self, players):
        """Does something at random, and counts what it has cost or brought by its answer."""
        other = self.random.choice(players)
        clan = self.random.choice(self.server.clans or [0])
        amount = self.random.randint(1, 3)
        name, path, body = self.random.choice([
            ("founded", "/clan/create", {"Name": "Team"}),
            *[("joined", "/clan/join", {"ClanId": clan})] * 3,
            *[("removed", "/clan/kick", {"ClanId": self.clan, "UserId": other.id})] * 3,
            ("left", "/clan/kick", {"ClanId": self.clan, "UserId": self.id}),
            ("promoted", "/clan/changelevel", {"UserId": other.id, "NewLevel": self.random.choice([1, 5, 10])}),
            ("asked", "/user/partrequest/" + self.random.choice(PARTS), None),
            *[("given", f"/economy/donate/KART_KART/{other.id}/{amount}", None)] * 3,
            *[("claimed", "/clan/quest/claim/DAILY", None)] * 2])
        status, answer = self.ask(path, body)
        if status != 200:
            self.done["refused"] += 1
            return
        self.done[name] += 1
        if "User" in answer:
            self.clan = (answer["User"]["Clan"] or {"Id": 0})["Id"]
        if name == "founded":
            self.gained["diamonds"] -= PRICE
            self.server.clans = self.server.clans[-5:] + [answer["User"]["Clan"]["Id"]]
        elif name == "given":
            self.gained["coins"] += 3 * amount
        elif name == "claimed":
            for reward in answer["User"]["Rewards"]:
                self.gained["copies" if reward["Type"] == 5 else reward["TypeInfo"]] += reward["Amount"]


def faults_of(server):
    """Of the teams, which must be whole after every kill."""
    checks = {
        "teams without one leader": "SELECT clan FROM clanMembers GROUP BY clan HAVING sum(level = 10) != 1",
        "teams without members": "SELECT id FROM clans WHERE id NOT IN (SELECT clan FROM clanMembers)",
        "members of no team": "SELECT player FROM clanMembers WHERE clan NOT IN (SELECT id FROM clans)",
        "players in two teams": "SELECT player FROM clanMembers GROUP BY player HAVING count(*) > 1",
        "requests with too many copies": "SELECT request FROM partDonations JOIN partRequests ON id = request "
                                         "GROUP BY id HAVING sum(copies) > wanted"}
    return [f"{name}: {rows}" for name, check in checks.items() if (rows := server.query(check))]


def totals(server):
    sums = Counter()
    for (text,) in server.query("SELECT record FROM players WHERE record IS NOT NULL"):
        record = json.loads(text)
        sums["copies"] += sum(part["Count"] for part in record["Parts"])
        for balance in record["Balances"]:
            sums[balance["Name"]] += balance["Amount"]
    return sums


def main(kills=200, program="build/vantor-server"):
    with tempfile.TemporaryDirectory() as folder:
        server = Server(program, folder)
        server.clans = []
        players = [Player(server, seed) for seed in range(PLAYERS)]
        server.kill()
        server.query("UPDATE players SET record = json_set(record, '$.Parts', json(?), '$.Balances[1].Amount', ?)",
                     (json.dumps(STOCK), GEMS))
        before, faults, is_over = totals(server), [], threading.Event()
        server.start()

        def play(player):
            while not is_over.is_set():
                player.act(players)
        threads = [threading.Thread(target=play, args=[player]) for player in players]
        for thread in threads:
            thread.start()
        for number in range(int(kills)):
            time.sleep(random.uniform(0.02, 0.3))
            server.kill()
            faults += faults_of(server)
            # Chests to claim, and time enough to ask for another part.
            for player in players:
                server.query("INSERT OR IGNORE INTO clanRewards (player, type, period, chest) "
                             "VALUES (?, 'DAILY', ?, 'clanDailyChest')", (player.id, number))
            server.query("UPDATE partRequests SET created = 0")
            server.start()
        is_over.set()
        for thread in threads:
            thread.join()
        server.kill()

        done, gained, after = Counter(), Counter(), totals(server)
        for player in players:
            done.update(player.done)
            gained.update(player.gained)
        for name in ["diamonds", "coins", "copies"]:
            if after[name] != before[name] + gained[name]:
                faults.append(f"{name}: {after[name]}, expected {before[name] + gained[name]}")
        print(f"{kills} kills:", ", ".join(f"{count} {name}" for name, count in sorted(done.items())))
        print("\n".join(faults) or "Every sum is right, and every team is whole.")
        return bool(faults)


if __name__ == "__main__":
    sys.exit(main(*sys.argv[1:]))
