#!/usr/bin/env python3
"""Reads the plan of the levels and their boards. Run by itself, it proves both by the tables of README.md."""
import collections
import json
import pathlib
import re
import sys

HERE = pathlib.Path(__file__).resolve().parent
LEVELS = HERE.parents[1] / "assets/M3/Leveling"
COUNT = 500
LEAST_FREE, MOST_STANDING = 26, 20
LESSON_WINS, CHALLENGE_WINS = 0.85, 0.4  # shares of the games that are won at least
MARKS = ["x", "y", "z"]  # places of blockers
RULES = ["swap", "chain", "deep", "teleport"]
WITHOUT_PLACE = ["Ingredient", "stars"]
FEELINGS = {"easy": (0.8, 1), "breather": (0.9, 1), "normal": (0.62, 0.8), "hard": (0.45, 0.66),
            "very hard": (0.35, 0.5), "show piece": (0.8, 0.95)}
TEACHES = {1: 1, 2: 3, 3: 4, 4: 7, 6: 5, 8: 10, 14: 11, 18: 13, 19: 14}  # lessons with a fixed level
BLOCKER_LESSONS = {"GiftBox": 8, "Cactus": 9, "Bubble": 12, "Crate": 34, "Toaster": 35, "ColorGiftBox": 36,
                   "LightBulb": 37, "ColorCrate": 38, "Foam": 39, "PiggyBank": 40, "Crate 2": 41, "Cup": 42,
                   "Vase": 43, "Cage": 86}
BEFORE = [16, 22, 28]  # a present is explained at home before these
OFTEN, SELDOM = (3, 5), (17, 23)  # levels from one new thing to the next: at first, and once most are known
MOST_KNOWN, LAST_NEW = 138, 400
MOST_STARVED = 8  # cells that get no chips as long as what stands for long stands above them
faults = []


def fault(text):
    faults.append(text)


def known(table, name, level):
    """What a name in the plan stands for: without it nothing else can be checked."""
    return table[name] if name in table else sys.exit(f"{level}: there is no {name}")


# --- README.md

def table(heading):
    rows = (HERE / "README.md").read_text().split(heading)[1].split("\n\n")[0].splitlines()
    return [[cell.strip() for cell in row.strip("|").split("|")] for row in rows if row.startswith("| ")]


class Kind:
    def __init__(self, name, sort, place, number, also, _):
        self.name, self.sort, self.place, self.also = name, sort, place, re.findall(r"\w+", also)
        self.least, self.most = map(int, number.split("-")) if number else (0, 0)


KINDS = {row[0]: Kind(*row) for row in table("| good for |")}
ALONE = [row[0].split(", ") for row in table("| why |")]
HOLD_BALLOONS = ["Sand", "PaintBucket"]
FUN = re.findall(r"^- (\w+) \+ (\w+)", (HERE / "README.md").read_text(), re.M)


def clash(names, rule="tap", colours=4):
    """Why these don't go together, or nothing."""
    for row in ALONE:
        if len(set(names) & set(row)) > 1:
            return "at most one of " + ", ".join(row)
    kinds = [KINDS[name] for name in names if name in KINDS]
    if "Balloon" in names and any(kind.sort in ("stands", "stays") or kind.name in HOLD_BALLOONS for kind in kinds):
        return "something can hold the balloons"
    if rule != "tap" and any(rule not in kind.also for kind in kinds):
        return "not in such levels"
    if colours == 6 and any(set(names) & set(row) for row in ALONE if "LavaLamp" in row or "PiggyBank" in row):
        return "too many colours"


# --- Boards

def beside(cell):
    x, y = cell
    return [(x + 1, y), (x - 1, y), (x, y + 1), (x, y - 1)]


class Board:
    def __init__(self, name, rows):
        self.name, self.rows = name, rows
        self.width, self.height, self.deep = len(rows[0]), len(rows), len(rows) == 12
        self.cells = {(x, y): mark for y, row in enumerate(rows) for x, mark in enumerate(row) if mark != "."}
        self.columns = [sorted(y for column, y in self.cells if column == x) for x in range(self.width)]
        self.gates = {}  # digit: cells, the upper one first
        for (x, y), mark in sorted(self.cells.items(), key=lambda item: item[0][1]):
            if mark.isdigit():
                self.gates.setdefault(mark, []).append((x, y))

    def places(self, *marks):
        return {cell for cell, here in self.cells.items() if here in marks}

    def check(self):
        def wrong(text):
            fault(f"board {self.name}: {text}")

        if any(len(row) != self.width for row in self.rows) or set("".join(self.rows)) - set("o.xyzp123456789"):
            return wrong("rows of one length, of o . x y z p and digits")
        if not 6 <= self.width <= 9 or not (5 <= self.height <= 9 or self.deep):
            wrong("too small or too large")
        if self.deep and (self.width, self.rows[0].count("o")) != (9, 9):
            wrong("a deep one is nine wide and begins with a full row")
        if not self.columns[0] or not self.columns[-1]:
            wrong("an empty column at its edge")
        for x in range(self.width - 1):
            for y in range(self.height - 1):
                square = [cell in self.cells for cell in [(x, y), (x + 1, y), (x, y + 1), (x + 1, y + 1)]]
                if square in ([True, False, False, True], [False, True, True, False]):
                    wrong(f"slots touch only at a corner at {x}, {y}")
        for digit, gate in self.gates.items():
            ends = [(x, self.columns[x][-end]) for end, (x, _) in enumerate(gate)]
            if len(gate) != 2 or gate != ends:
                wrong(f"{digit} must lead from the foot of a column to the top of another")
        standing = self.places(*MARKS)
        if len(self.cells) - len(standing) < LEAST_FREE:
            wrong("too few free chips")
        if len(standing) > MOST_STANDING + (12 if self.deep else 8):
            wrong(f"{len(standing)} places are too many")
        if left := self.never_reached(standing):
            wrong(f"never reached: {sorted(left)}")

    def play_worst(self, standing, for_ever=frozenset()):
        """All places hold what stands and is broken only from beside, by chips of a fed column that lie next
        to two others. What stays for ever is never broken. Gives the cells that chips reach at last, and
        those of them that can be matched."""
        closed = standing | for_ever
        while True:
            fed = self.fed(closed)
            useful = {cell for cell in fed if len(set(beside(cell)) & fed) > 1}
            opened = {place for place in closed - for_ever if set(beside(place)) & useful}
            if not opened:
                return fed, useful
            closed -= opened

    def fed(self, closed):
        """The cells that new chips reach while these are closed."""
        fed = set()
        for _ in range(1 + len(self.gates)):  # one column may feed the next
            for x, column in enumerate(self.columns):
                source = [gate[1] for gate in self.gates.values() if gate[0] == (x, column[0])]
                if source and source[0] not in fed:
                    continue
                for y in column:
                    if (x, y) in closed:
                        break
                    fed.add((x, y))
        return fed

    def starved(self, standing):
        """How many cells get no new chips while these stand."""
        return len(self.cells.keys() - self.fed(standing) - standing)

    def never_reached(self, standing, for_ever=frozenset()):
        fed, _ = self.play_worst(standing, for_ever)
        return {cell for cell in self.cells if cell not in fed or not set(beside(cell)) & fed} - for_ever

    def never_matched(self, pieces, standing):
        """Those that keep their places until the last of them is hit, and that no match can hit."""
        _, useful = self.play_worst(standing, pieces)
        return {piece for piece in pieces if not set(beside(piece)) & useful}

    def groups(self, mark):
        left, groups = self.places(mark), []
        while left:
            group = [left.pop()]
            for cell in group:
                near = left & set(beside(cell))
                group += near
                left -= near
            groups.append(group)
        return groups

    def line(self, pair):
        """The whole row or column in which a pair lies."""
        columns, rows = map(set, zip(*pair))
        return {(x, y) for x, y in self.cells if {x} == columns or {y} == rows}

    def squares(self, mark):
        """Their upper left cells, or none if something is left over."""
        left, corners = self.places(mark), []
        while left:
            x, y = min(left, key=lambda cell: (cell[1], cell[0]))
            square = {(x, y), (x + 1, y), (x, y + 1), (x + 1, y + 1)}
            if not square <= left:
                return []
            left -= square
            corners.append((x, y))
        return corners

    def way(self, x, y, steps, downwards):
        """Whether so many slots or more lead on to the end of the column, without a gap."""
        ahead = [row for row in self.columns[x] if (row > y if downwards else row < y)]
        return len(ahead) >= steps and len(ahead) == abs((ahead[-1] if downwards else ahead[0]) - y)

    def number(self, mark, kind):
        """How many of the blocker these places hold; 0 when they don't suit it."""
        places, groups, squares = self.places(mark), self.groups(mark), self.squares(mark)
        if kind.place in ("rise", "sink") and self.gates:  # only what is as small as a chip goes through
            return 0
        if kind.place == "squares":
            return len(squares)
        if kind.place == "sink":
            return len(squares) * all(self.way(x + side, y + 1, 2, True) for x, y in squares for side in (0, 1))
        if kind.place == "pairs":
            return len(groups) * all(len(group) == 2 for group in groups)
        suits = {
            "any": lambda: True,
            "area": lambda: all(len(group) > 2 for group in groups),
            "high": lambda: all(sum(row > y for row in self.columns[x]) > 1 for x, y in places),
            "foot": lambda: all(y == self.columns[x][-1] for x, y in places),
            "rise": lambda: all(self.way(x, y, 3, False) for x, y in places),
        }
        return len(places) * suits[kind.place]()

    def holds(self, mark, kind):
        return kind.least <= self.number(mark, kind) <= kind.most


def read_boards():
    blocks = [block.split() for block in (HERE / "boards.txt").read_text().split("\n\n")[1:]]
    return {name: Board(name, rows) for name, *rows in blocks}


# --- Plan

class Level:
    def __init__(self, row, boards):
        self.__dict__.update(row)
        self.level, self.wins, self.colours = int(self.level), float(self.wins), int(self.colours)
        self.board = known(boards, self.board, self.level)
        self.rule, *deep = self.rule.split()
        self.goals = self.goals.split(", ")
        self.blockers, self.layers = {}, {}  # by mark
        for mark in [*MARKS, "above"]:
            if text := row.get(mark):
                name, *layers = text.split()
                self.blockers[mark] = name
                self.layers[name] = max(self.layers.get(name, 0), int(layers[0]) if layers else 0)
        self.names = set(self.blockers.values()) | set(self.goals) & set(WITHOUT_PLACE)
        self.ideas = set(self.names)
        if self.layers.get("Crate", 0) > 1:
            self.ideas.add("Crate 2")
        if self.rule != "tap":
            self.ideas.add(self.rule)
        if deep:
            self.ideas.add("deep")
        if self.board.gates:
            self.ideas.add("teleport")
        if self.colours > 4:
            self.ideas.add({5: "five colours", 6: "six colours"}[self.colours])

    def check(self):
        def wrong(text):
            fault(f"{self.level}: {text}")

        least, most = known(FEELINGS, self.feeling, self.level)
        if not least <= self.wins <= most or 200 < self.level <= COUNT and self.wins < CHALLENGE_WINS:
            wrong(f"{self.wins} wins don't feel {self.feeling}")
        if self.new and self.wins < LESSON_WINS:
            wrong("a lesson that many lose")
        if (self.feeling == "show piece") != (self.level % 25 == 0):
            wrong("a show piece every 25 levels")
        if self.board.deep != ("deep" in self.ideas):
            wrong("deep boards are for deep levels")
        if why := clash(self.names, self.rule, self.colours) or self.board.deep and clash(self.names, "deep"):
            wrong(f"{', '.join(sorted(self.names))}: {why}")

        standing = taken = 0
        for_ever = set()
        for mark, name in self.blockers.items():
            kind = known(KINDS, name, self.level)
            if mark == "above":
                continue
            if not self.board.holds(mark, kind):
                wrong(f"{name} doesn't suit the places {mark} of {self.board.name}")
            places = self.board.places(mark)
            if kind.place == "pairs" and any(self.board.line(pair) <= places for pair in self.board.groups(mark)):
                wrong(f"{name} has nothing to clean")
            taken += len(places)
            if kind.sort in ("stands", "stays"):
                standing += self.board.number(mark, kind)
            if kind.sort == "stays":
                for_ever |= self.board.places(mark)
            if name == "WoodConveyor":
                pieces = self.board.places(mark)
                if left := self.board.never_matched(pieces, self.board.places(*MARKS) - pieces):
                    wrong(f"no match reaches the pieces {sorted(left)}")
        if left := self.board.never_reached(self.board.places(*MARKS), for_ever):
            wrong(f"never reached: {sorted(left)}")
        if standing > MOST_STANDING or len(self.board.cells) - taken < LEAST_FREE:
            wrong("too much on the board")
        for name, layers in self.layers.items():
            if layers > {"Crate": 3, "Pineapple": 3, "GoldbarCement": 4, "LavaLamp": self.colours}.get(name, 0):
                wrong(f"{name} has {layers} layers")
        if "Ingredient" in self.names and any(set(range(column[0], column[-1])) - set(column)
                                              for column in self.board.columns if column):
            wrong("ingredients hang over a gap")

        if self.board.starved(self.places_of(*STAND_LONG)) > MOST_STARVED:
            wrong("too many cells stay empty")
        if self.holds_cacti():
            wrong("a cactus comes to stand on what no match reaches")
        for name in self.landings() - set(self.goals):
            wrong(f"cacti lie on {name}, which isn't asked for")
        if self.wins < 0.6 and self.goals == ["Wallpaper"]:
            wrong("a counter that doesn't move until all is over")

        if self.names & NEED_POWER_UPS and "TreasureChest" not in self.names and not self.start:
            wrong("nothing helps to get a power-up")

        asked = set().union(*(GIVES.get(name, {name}) for name in self.names))
        cards = 0
        for goal in self.goals:
            count = re.match(r"([123]) colours?$", goal)
            cards += int(count[1]) if count else 1
            if not count and goal not in asked and goal != "stars":
                wrong(f"asks for {goal}, which isn't there")
        if not 1 <= cards <= 3:
            wrong(f"asks for {cards} things")
        for name in self.names & MUST_BE_ASKED:
            if not GIVES.get(name, {name}) <= set(self.goals):
                wrong(f"{name} without its goal")

    def places_of(self, *names):
        return self.board.places(*(mark for mark, name in self.blockers.items() if name in names))

    def landings(self):
        """What fills most of a row below a cactus."""
        highest = min((y for _, y in self.places_of("Cactus", "BigCactus")), default=self.board.height)
        rows = [row.replace(".", "") for row in self.board.rows[highest + 1:]]
        return {name for mark, name in self.blockers.items() if KINDS[name].sort == "stands"
                if any(2 * row.count(mark) > len(row) for row in rows)}

    def holds_cacti(self):
        """Whether a row below one has no cell beside its columns."""
        lowest = [(x, x, y) for x, y in self.places_of("Cactus")]
        lowest += [(x, x + 1, y + 1) for mark, name in self.blockers.items() if name == "BigCactus"
                   for x, y in self.board.squares(mark)]
        return any(not {(left - 1, row), (right + 1, row)} & self.board.cells.keys()
                   for left, right, y in lowest for row in self.board.columns[left] if row > y)


STAND_LONG = ["GiantPiggyBank", "VacuumCleaner"]
NEED_POWER_UPS = {"PiggyBank", "IronCrate", "Durian", "GiantPiggyBank"}
GIVES = {"SantaClausBag": {"GiftBox"}, "BubbleShooter": {"Bubble"}, "Sponge": {"Sponge", "Bubble"}}
MUST_BE_ASKED = {*GIVES, "Toaster", "ConcreteMixer", "Cactus", "BigCactus", "Balloon"}
TOOLS = ["groups", "rocket", "bomb", "mixing power-ups", "battery", "hammer", "saw", "scraper", "pinwheel"]


def read_plan(boards, folder=HERE):
    head, *rows = [line.split("\t") for line in (folder / "plan.tsv").read_text().splitlines()]
    return [Level(dict(zip(head, row, strict=True)), boards) for row in rows]


def check_plan(boards):
    levels = read_plan(boards)
    if [level.level for level in levels] != list(range(1, COUNT + 1)):
        fault("plan: one line for each level")
    for level in levels:
        level.check()
    check_new(levels)
    check_waves(levels)
    check_repeats(levels)
    last = {}
    for level in levels:
        if level.level - last.get(level.board.name, -99) <= 50:
            fault(f"{level.level}: {level.board.name} was there {level.level - last[level.board.name]} levels ago")
        last[level.board.name] = level.level
    for level in levels:
        if level.feeling == "show piece" and level.level > 200 and any(
                other.board is level.board for other in levels if other is not level):
            fault(f"{level.level}: a late show piece has a board of its own")
    for pair in FUN:
        if sum(set(pair) <= level.names for level in levels) < 2:
            fault(f"plan: {' and '.join(pair)} hardly meet")
    if unused := [name for name, board in boards.items() if name not in last]:
        fault(f"plan: never used: {', '.join(unused)}")
    return levels


def check_events(boards):
    levels = read_plan(boards, HERE / "events")
    for level in levels:
        level.check()
    check_repeats(levels)


def check_repeats(levels):
    known = {}
    for level in levels:
        before = known.setdefault((level.board, *level.blockers.items(), *sorted(level.goals), level.rule), level.level)
        if before != level.level:
            fault(f"{level.level}: it is {before} again")


def spoken_in_levels():
    """Level and dialogue, as the game's table has them."""
    events = json.loads((HERE.parents[1] / "assets/DecorScene/data/dialogue_event_data.json").read_text())
    here = [event for event in events if "currentscene:Match3Scene" in event["_Requirement"]]
    won = re.compile("game_level:= (\\d+)")
    return {int(won.search(" ".join(event["_Requirement"]))[1]) + 1: event["_Id"] for event in here}


def check_new(levels):
    """One new thing at a time, easy and alone; soon with a friend, then in anger; never forgotten."""
    uses = collections.defaultdict(list)
    for level in levels:
        first = [idea for idea in level.ideas if idea not in uses]
        if first != [level.new] and (first or level.new and level.new not in TOOLS):
            fault(f"{level.level}: new are {first}, not {level.new}")
        if level.new and (level.feeling != "easy" or len(set(level.blockers.values())) > 1):
            fault(f"{level.level}: what is new comes alone and easy")
        for idea in level.ideas:
            uses[idea].append(level)
    new = [level.level for level in levels if level.new]
    for before, after in zip(new, new[1:]):
        tool = {levels[after - 1].new, levels[before - 1].new} & set(TOOLS)
        least, most = OFTEN if after <= MOST_KNOWN else SELDOM
        if after - before > most or after - before < least and not tool:
            fault(f"{after}: the last new thing came in {before}")
    if new[-1] > LAST_NEW or set(BEFORE) & set(new):
        fault("plan: something new comes at a bad time")
    for idea in [*KINDS, *WITHOUT_PLACE, *RULES]:
        used = uses[idea]
        numbers = [level.level for level in used] + [COUNT]
        if not used or numbers[0] > LAST_NEW or max(after - before for before, after in zip(numbers, numbers[1:])) > 60:
            fault(f"plan: {idea} is forgotten: {numbers}")
            continue
        if idea in KINDS and (numbers[1] - numbers[0] > 8 or "hard" in used[1].feeling):
            fault(f"{numbers[0]}: {idea} meets no friend soon")
        if not any("hard" in level.feeling and level.level - numbers[0] < 30 for level in used):
            fault(f"{numbers[0]}: {idea} is never hard")

    lessons = TEACHES | {level.level: BLOCKER_LESSONS[level.new] for level in levels if level.new in BLOCKER_LESSONS}
    if lessons != spoken_in_levels():
        fault(f"The game tells its lessons at other times: {set(lessons.items()) ^ set(spoken_in_levels().items())}")
    for level in levels:
        spoken = re.match(r"dialogue (\d+)", level.lesson)
        if lessons.get(level.level) != (spoken and int(spoken[1])):
            fault(f"{level.level}: speaks the wrong lesson")
    if any(level.lesson and not level.new for level in levels):
        fault("plan: a lesson without anything new")


def check_waves(levels):
    """Hard ones come in waves without a beat."""
    for before, here, after in zip(levels, levels[1:], levels[2:]):
        if all("hard" in level.feeling for level in (before, here, after)):
            fault(f"{here.level}: three hard ones in a row")
        if here.feeling == "very hard" and "hard" in after.feeling:
            fault(f"{after.level}: no relief")
    hard = [level.level for level in levels if "hard" in level.feeling]
    steps = collections.Counter(after - before for before, after in zip(hard, hard[1:]))
    if len(steps) < 5 or steps.most_common(1)[0][1] > len(hard) / 2 or max(steps) > 12:
        fault(f"plan: hard levels can be foretold: {dict(steps)}")
    if levels[0].wins < 1:
        fault("1: can be lost")


def check_all_plans(boards):
    """All that is written by hand. Gives the ordinary levels."""
    for board in boards.values():
        board.check()
    check_events(boards)
    return check_plan(boards)


def check_files(levels):
    """What the generator wrote: it asks for chips of a colour, too, and leaves blockers out."""
    row = 0
    for level in levels:
        text = (LEVELS / f"{level.level}.xml").read_text()
        goals = re.findall(r'<goal name="(\w+)"', text)
        row = row + 1 if "ColorGoal" in goals and level.level >= 10 else 0
        if row > 2:
            fault(f"{level.level}: {row} in a row ask for colours")
        if level.new and "ColorGoal" in goals and len(goals) > 1:
            fault(f"{level.level}: a lesson asks for its thing alone")
        if level.board.deep and not any(f'name="{goal.removesuffix("Goal")}"' in slot for goal in goals
                                        for slot in re.findall(r"<slot position=.\(\d, [0-3]\).*?</slot>", text)):
            fault(f"{level.level}: is deep, but nothing leads down")


def main():
    check_files(check_all_plans(read_boards()))
    for text in faults:
        print(text)
    print(f"{len(faults)} faults" if faults else "All is well")
    sys.exit(bool(faults))


if __name__ == "__main__":
    main()
