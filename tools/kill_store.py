#!/usr/bin/python3
"""Kills the game or its server again and again while a player buys gems, and checks that each payment counted once.

    tools/kill_store.py [KILLS]      100 unless given
"""
import json
import os
import random
import subprocess
import sys
import tempfile
import time

from kill_server import Server

PRODUCT, CENTS, GEMS, MONEY = "com.orvalis.vantor_gems1", 99, 80, 1000
CLOSE_OFFERS = [f"{popup}/Close" for popup in ["BundleFullPopup", "BundlePopup", "DualBundlePopup", "TextPopup"]]


def write_script(path, purchases):
    steps = [{"press": "Tabs/Shop", "meanwhile": CLOSE_OFFERS}, {"press": "GemsTab"}]
    steps += [{"press": "PaySheet/Pay", "meanwhile": ["ErrorPopup/Ok", "Shelves/Gems/PackTile"], "pause": 0.1}] * purchases
    with open(path, "w") as file:
        json.dump(steps + [{"after": 3, "key": "Up"}], file)


class Game:
    """One player's device."""

    def __init__(self, server, folder):
        self.server, self.folder, self.settings = server, folder, os.path.join(folder, "player", "settings.json")

    def start(self, script):
        command = ["build/vantor", "--unseen", "--scene", "mainmenu", "--data", os.path.dirname(self.settings),
                   "--server", f"127.0.0.1:{self.server.port}", "--script", script]
        return subprocess.Popen(command, stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL,
                                env={**os.environ, "XDG_DATA_HOME": self.folder})

    def purse(self):
        with open(self.settings) as file:
            return json.loads(json.load(file)["pocket-money"])

    def fill_purse(self):
        with open(self.settings) as file:
            settings = json.load(file)
        settings["pocket-money"] = json.dumps({**json.loads(settings["pocket-money"]), "money": MONEY})
        with open(self.settings, "w") as file:
            json.dump(settings, file)


def main(kills=100):
    with tempfile.TemporaryDirectory() as folder:
        shopping, resting = (os.path.join(folder, name) for name in ["shopping.json", "resting.json"])
        write_script(shopping, 50)
        write_script(resting, 0)
        server = Server("build/vantor-server", folder)
        game = Game(server, folder)
        game.start(resting).wait()
        game.fill_purse()
        gems_before = gems_of(server)

        running = game.start(shopping)
        for _ in range(int(kills)):
            time.sleep(random.uniform(0.1, 4))
            if random.random() < 0.3:
                server.kill()
                server.start()
            else:
                running.kill()
                running.wait()
                running = game.start(shopping)
        running.kill()
        running.wait()
        left = len(game.purse()["orders"])
        # Two starts, since what is open is granted one by one at home.
        for _ in range(2):
            game.start(resting).wait()
        server.kill()

        paid = round((MONEY - game.purse()["money"]) * 100 / CENTS)
        receipts = server.query("SELECT count(*) FROM receipts WHERE product = ?", (PRODUCT,))[0][0]
        gained = gems_of(server) - gems_before
        print(f"{kills} kills: {paid} payments, {receipts} receipts, {gained} gems; {left} orders were left open, and "
              f"now {len(game.purse()['orders'])}")
        return paid == 0 or not paid == receipts == gained / GEMS or game.purse()["orders"] != []


def gems_of(server):
    (text,), = server.query("SELECT record FROM players WHERE record IS NOT NULL")
    return next(each["Amount"] for each in json.loads(text)["Balances"] if each["Name"] == "diamonds")


if __name__ == "__main__":
    sys.exit(main(*sys.argv[1:]))
