"""Writes a line of the plan as a level file."""
import math
import random
import re
import zlib

import planning

RULES = {"tap": "ClickRule", "swap": "SwapRule", "chain": "ChainRule"}
COVERS = ["Bubble", "Cage", "Sand"]  # their cells hold a chip, too
COLOURED = ["ColorCrate", "ColorGiftBox", "PaperLantern", "VacuumCleaner"]
SHOWN_AS = {"BatteryBomb": ["BatteryBomb"], "Bomb": ["Bomb"], "Rocket": ["HorizontalRocket", "VerticalRocket"]}
MATCHED_AS = {"BatteryBomb": ["ColorBomb"], "Bomb": ["CrossLineBomb"],
              "Rocket": ["HorizontalLineBomb", "VerticalLineBomb"]}  # where nobody taps, by their colour
RIGHT, LEFT, TOP, BOTTOM = range(4)
EXITS = {"Cactus": ("DropSlot", min), "BigCactus": ("DropSlot", min), "Balloon": ("DropSlot", max),
         "Ingredient": ("IngredientHolder", min)}
# Of ten new chips so many are such, until the goal has enough.
COMES_IN = {"GiftBox": 1.5, "LightBulb": 1, "ColorGiftBox": 0.8, "PaperLantern": 0.7, "StoneChip": 0.66}
# What is asked by number, for each move that the level may take.
ASKED = {"GiftBox": 0.8, "LightBulb": 0.5, "ColorGiftBox": 0.3, "PaperLantern": 0.3, "Toaster": 0.8,
         "ConcreteMixer": 0.8, "SantaClausBag": 0.8, "BubbleShooter": 1}
LEAST_BLOCKERS = 4  # that a level keeps of those which its board has places for
FIRST_STRIPES = 20  # level
FEWEST_GROUPS = 4  # that can be tapped at the start
CHIPS = 20  # of one colour that a level asks for besides its blockers, when it has four colours


class LevelFile:
    """One line of the plan as a level file. Below 1, `ask` leaves blockers out; above, it asks for more of
    what is asked by number. `more` does that for colours and the score, and asks for a colour where the plan
    doesn't. `ready` lays out so many more rockets."""

    def __init__(self, plan, ask=1.0, more=None, ready=0):
        self.plan, self.number = plan, plan.level
        self.asks_colours = any("colour" in goal or goal == "stars" for goal in plan.goals)
        self.moves, self.stars = 25, [1, 2, 3]
        self.build(ask, float(self.asks_colours) if more is None else more, ready)

    def dice(self, what):
        return random.Random(f"{self.number} {what}")

    def build(self, ask, more, ready):
        self.ask, self.more, self.ready = ask, more, ready
        self.height = len(self.plan.board.rows)
        self.cells = {(x, self.height - 1 - y): mark for (x, y), mark in self.plan.board.cells.items()}
        self.columns = {}
        for x, y in self.cells:
            self.columns.setdefault(x, []).append(y)
        self.length = 7 + self.number if self.number < 10 else self.dice("length").randint(14, 19)
        self.content = {}  # cell: what lies there besides a chip
        self.goals, self.asks_numbers = [], False
        for mark, name in self.plan.blockers.items():
            if mark != "above":
                self.put(mark, name)
        if "Ingredient" in self.plan.goals:
            self.put_ingredients()
        if "Sponge" in self.plan.names:
            self.put_bubbles()
        self.put_power_ups()
        self.colours = self.first_colours()
        for goal in self.plan.goals:
            self.add_goal(goal)
        if self.more and not self.asks_colours:
            self.ask_colours(1, CHIPS * 4 / self.plan.colours)

    # --- What lies on the board

    def put(self, mark, name):
        kind = planning.KINDS[name]
        dice = self.dice(name)
        for cell in self.places(mark, kind):
            settings = {}
            if name in self.plan.layers:
                settings["layer"] = {"value": self.plan.layers[name]}
            if name in COLOURED:
                settings["color"] = {"color": dice.randrange(self.plan.colours)}
            if name == "SantaClausBag":
                settings["CanMultiColored"] = {"value": 0}
            if kind.place == "squares" or kind.place == "sink":
                for x, y in (1, 0), (0, -1), (1, -1):
                    self.content[cell[0] + x, cell[1] + y] = []
            if kind.place == "pairs":
                cell, other, direction = cell
                self.content[other] = []
                settings |= {"direction": {"direction": direction}, "fill": {"value": 12}, "priority": {"value": 0}}
            self.content[cell] = [(name, settings)] + [("SimpleChip", {})] * (name in COVERS)

    def places(self, mark, kind):
        """Cells of the board's letter; fewer of them, in pairs that mirror, where that makes it short enough."""
        flip = self.height - 1
        if kind.place in ("squares", "sink"):
            squares = [(x, flip - y) for x, y in self.plan.board.squares(mark)]
            self.dice(kind.name + " left out").shuffle(squares)
            kept = squares[:max(kind.least, math.ceil(min(1, self.ask) * len(squares)))]
            if len(kept) > 1:
                return sorted(kept)
            return [self.between(min(squares, key=self.from_middle), squares, mark)]
        if kind.place == "pairs":
            return [self.cleaner(sorted((x, flip - y) for x, y in group)) for group in self.plan.board.groups(mark)]
        cells = sorted(cell for cell, here in self.cells.items() if here == mark)
        if kind.sort == "travels":
            return [self.nearer_to_exit(cell, kind) for cell in cells]
        if self.ask >= 1:
            return cells
        if kind.place == "area":
            return sorted(cell for group in self.plan.board.groups(mark) for cell in self.part_of_area(group))
        pairs = {}
        for x, y in cells:
            pairs.setdefault((min(x, self.plan.board.width - 1 - x), y), []).append((x, y))
        pairs = list(pairs.values())
        self.dice(kind.name + " left out").shuffle(pairs)
        pairs.sort(key=lambda pair: -self.open_sides(pair[0]))  # what is hard to reach goes first
        least = LEAST_BLOCKERS / len(self.plan.blockers)
        kept = []
        for pair in pairs:
            if len(kept) < max(least, self.ask * len(cells)):
                kept += pair
        return sorted(kept)

    def between(self, corner, squares, mark):
        """The last of a mirrored pair looks forgotten at its side: it goes to the middle, where that is free."""
        x, y = self.plan.board.width // 2 - 1, corner[1]
        cells = [(x, y), (x + 1, y), (x, y - 1), (x + 1, y - 1)]
        has_pair = (self.mirror(corner[0] + 1), y) in set(squares) - {corner}
        return (x, y) if has_pair and all(self.cells.get(cell) in ("o", mark) for cell in cells) else corner

    def from_middle(self, square):
        return abs(2 * square[0] + 2 - self.plan.board.width)

    def part_of_area(self, group):
        """What is left of it lies together, and mirrors what is left at the other side."""
        def from_side(cell):
            return min(cell[0], self.plan.board.width - 1 - cell[0]), cell

        first = min(group, key=from_side)
        part, left = [first], set(group) - {first}
        for cell in part:
            near = sorted(left & set(planning.beside(cell)), key=from_side)
            part += near
            left -= set(near)
        return [(x, self.height - 1 - y) for x, y in part[:max(3, math.ceil(self.ask * len(group)))]]

    def open_sides(self, cell):
        return sum(self.cells.get(near) == "o" for near in planning.beside(cell))

    def nearer_to_exit(self, cell, kind):
        """What travels has a shorter way in an easier level."""
        x, y = cell
        ahead = sorted(row for row in self.columns[x] if (row > y if kind.place == "rise" else row < y))
        if kind.place != "rise":
            ahead.reverse()
        for row in ahead[:max(0, min(round((1 - self.ask) * len(ahead)), len(ahead) - 2))][::-1]:
            if self.cells[x, row] == "o":
                return x, row
        return cell

    def cleaner(self, pair):
        """Its own cell, the one before it and its direction: to the farther edge."""
        (x, y), (other, _) = pair
        if x == other:
            upwards = self.height - 1 - pair[1][1] > y
            return (*pair, TOP) if upwards else (*pair[::-1], BOTTOM)
        rightwards = self.plan.board.width - 1 - other > x
        return (*pair, RIGHT) if rightwards else (*pair[::-1], LEFT)

    def put_ingredients(self):
        dice = self.dice("Ingredient")
        self.active = dice.randint(1, 3)
        middles = [(x, sorted(ys)[len(ys) // 2]) for x, ys in self.columns.items()]
        free = [cell for cell in middles if cell not in self.content]
        for cell in dice.sample(free, min(self.active, len(free))):
            self.content[cell] = [("Ingredient", {})]

    def put_bubbles(self):
        """Two that show what the sponges bring, where those don't reach: a cell takes one cover."""
        sponges = [cell for cell, content in self.content.items() if ("Sponge", {}) in content]
        free = {(x, y) for (x, y), mark in self.cells.items() if mark == "o" and (x, y) not in self.content
                and all(abs(x - a) > 1 or abs(y - b) > 1 for a, b in sponges)}
        x, y = self.mirrored_pair(free, self.dice("Bubble"))
        for cell in (x, y), (self.mirror(x), y):
            self.content[cell] = [("Bubble", {}), ("SimpleChip", {})]

    def mirrored_pair(self, free, dice):
        """The left one of two free cells."""
        middle = self.plan.board.width // 2
        return dice.choice([(x, y) for x, y in sorted(free) if x < middle and (self.mirror(x), y) in free])

    def put_power_ups(self):
        dice = self.dice("start")
        free = {cell for cell, mark in self.cells.items() if cell not in self.content and mark == "o"}
        middle = self.plan.board.width // 2, self.height // 2
        if self.plan.start == "Rocket beside Bomb":
            pairs = [cell for cell in free if (cell[0] + 1, cell[1]) in free]
            x, y = min(pairs, key=lambda cell: (abs(cell[1] - middle[1]), abs(cell[0] - middle[0]), cell))
            self.content |= {(x, y): [("HorizontalRocket", {})], (x + 1, y): [("Bomb", {})]}
            return
        drawn = sorted((cell for cell, mark in self.cells.items() if mark == "p"), key=lambda cell: (-cell[1], cell[0]))
        start = f"{self.plan.start.replace('group of', '')}, Rocket {self.ready}"
        for kind, number in re.findall(r"(\w+) (\d)", start):
            here, drawn = drawn[:int(number)], drawn[int(number):]
            self.content |= {cell: [(kind, {})] for cell in here}
            for _ in range((int(number) - len(here)) // 2):
                x, y = self.mirrored_pair(free, dice)
                name = dice.choice((SHOWN_AS if self.plan.rule == "tap" else MATCHED_AS)[kind])
                for cell in (x, y), (self.mirror(x), y):
                    self.content[cell] = [(name, {})]
                    free.remove(cell)

    def mirror(self, x):
        return self.plan.board.width - 1 - x

    # --- Colours of the first chips

    def first_colours(self):
        """By chance, in a pattern, or with one group that a lesson needs."""
        if self.plan.start == "swap":
            return self.around_swap()
        group = re.match(r"group of (\d)", self.plan.start)
        if group:
            return self.around_group(int(group[1]))
        dice = self.dice("pattern")
        if self.plan.rule != "tap" or self.number < 5 or dice.random() > 0.3:
            return {}
        half = self.half(dice)
        pattern = dice.choice([self.mirrored, self.in_squares] * 2)  # twice: another number would change all levels
        if self.number >= FIRST_STRIPES and dice.random() < 0.1:
            pattern = self.in_stripes  # they soon look all alike
        while not self.is_good_start(colours := {cell: pattern(*cell, half) for cell in self.cells}):
            half, pattern = self.half(dice), self.mirrored
        return colours

    def half(self, dice):
        columns = (self.plan.board.width + 1) // 2
        return {(x, y): dice.randrange(self.plan.colours) for x in range(columns) for y in range(self.height)}

    def mirrored(self, x, y, half):
        return half[min(x, self.mirror(x)), y]

    def in_squares(self, x, y, _):
        return (x // 2 + 2 * (y // 2)) % self.plan.colours

    def in_stripes(self, x, y, _):
        return (x // 2 + y) % self.plan.colours

    def is_good_start(self, colours):
        """There is something to choose, nothing gives a power-up yet, and no colour comes only from above."""
        chip = ("SimpleChip", {})
        chips = {cell: colour for cell, colour in colours.items() if chip in self.content.get(cell, [chip])}
        sizes = [self.group_size(cell, chips) for cell in chips]
        groups = round(sum(1 / size for size in sizes if size > 1))
        return len(set(chips.values())) == self.plan.colours and max(sizes) <= 4 and groups >= FEWEST_GROUPS

    def around_group(self, size):
        """One large group in the middle and small ones around it."""
        free = [cell for cell in self.cells if cell not in self.content]
        middle = (self.plan.board.width - 1) / 2, (self.height - 1) / 2
        free.sort(key=lambda cell: (abs(cell[1] - middle[1]) * 1.5 + abs(cell[0] - middle[0]), cell))
        colours = dict.fromkeys(free[:size], 0)
        dice = self.dice("group")
        for cell in free[size:]:
            options = list(range(1, self.plan.colours))
            dice.shuffle(options)
            for colours[cell] in options:
                if self.group_size(cell, colours) < 4:
                    break
        return colours

    def around_swap(self):
        """As drawn, or two alike in the middle, and a third one above the place beside them."""
        if drawn := [cell for cell, mark in self.cells.items() if mark == "p"]:
            return dict.fromkeys(drawn, 0)
        middle = (self.plan.board.width - 1) / 2, (self.height - 1) / 2
        rows = [[(x, y), (x + 1, y), (x + 2, y), (x + 2, y + 1)] for x, y in self.cells]
        left, centre, right, above = min(
            (row for row in rows if set(row) <= set(self.cells)),
            key=lambda row: (abs(row[1][0] - middle[0]) + abs(row[1][1] - middle[1]), row))
        return {left: 0, centre: 0, right: 1, above: 0}

    @staticmethod
    def group_size(cell, colours):
        group = [cell]
        for one in group:
            group += [near for near in planning.beside(one)
                      if near not in group and colours.get(near) == colours[cell]]
        return len(group)

    # --- Goals

    def add_goal(self, goal):
        names = self.plan.names
        if count := re.match(r"(\d) colour", goal):
            each = self.length * {1: 2.6, 2: 1.7, 3: 1.3}[int(count[1])] / len(self.plan.goals)
            self.ask_colours(int(count[1]), each)
        elif goal == "stars":
            self.goals.append(("StarsGoal", {}))
            self.set_stars(7 * self.length * self.more)
        elif goal == "Ingredient":
            target = self.active + round(self.length / 8 * self.ask)
            self.goals.append(("IngredientGoal", {"target": max(1, target), "active": self.active}))
        elif goal == "GiftBox" and "SantaClausBag" in names:
            self.ask_number("SantaClausBag")
        elif goal == "Bubble" and "BubbleShooter" in names:
            self.ask_number("BubbleShooter")
        elif goal in ASKED:
            self.ask_number(goal)
        else:
            self.goals.append((f"{goal}Goal", {}))

    def ask_number(self, name):
        self.asks_numbers = True
        there = sum(name == one for content in self.content.values() for one, _ in content)
        least = there if name in COMES_IN else 3
        number = max(least, round(ASKED[name] * self.length * self.ask / len(self.plan.goals) ** 0.5))
        self.goals.append((f"{name}Goal", {"count": number}))

    def ask_colours(self, count, each):
        dice = self.dice("colours")
        asked = {f"count_{i}": max(5, round(each * self.more * dice.uniform(0.85, 1.15))) for i in range(count)}
        self.goals.append(("ColorGoal", {"count": count} | asked))

    def set_stars(self, third):
        self.stars = [max(1, round(third * part)) for part in (0.4, 0.7, 1)]

    # --- The file

    @staticmethod
    def parameter(name, value=0, coord=(0, 0), color=100, direction=0):
        return f'<p name="{name}" value="{value}" coord="{coord}" color="{color}" direction="{direction}"/>'

    def element(self, tag, name, settings):
        inner = "".join(self.parameter(key, **(value if isinstance(value, dict) else {"value": value}))
                        for key, value in settings.items())
        return f'<{tag} name="{name}">{inner}</{tag}>' if inner else f'<{tag} name="{name}"/>'

    def generator(self):
        settings = {}
        for name, chance in COMES_IN.items():
            if name in self.plan.names and (name != "StoneChip" or "above" in self.plan.blockers):
                settings[f"probability_{name}"] = round(chance / 10, 3)
                if name != "StoneChip":
                    settings[f"condition_{name}"] = 1
        if "Ingredient" in self.plan.names:
            settings["condition_Ingredient"] = 1
        return "Generator", settings

    def slot(self, x, y):
        colour = {"color": {"color": self.colours[x, y]}} if (x, y) in self.colours else {}
        content = [(name, colour if name == "SimpleChip" else settings)
                   for name, settings in self.content.get((x, y), [("SimpleChip", {})])]
        ways = [[(column, self.height - 1 - row) for column, row in gate] for gate in self.plan.board.gates.values()]
        for upper, lower in ways:
            if (x, y) == lower:
                content.append(("Teleport", {"target": {"coord": upper}}))
        if y == max(self.columns[x]) and not any((x, y) == upper for upper, _ in ways):
            content.append(self.generator())
        for name in sorted(self.plan.names & set(EXITS)):
            exit_, end = EXITS[name]
            if y == end(self.columns[x]) and not any((x, y) == lower for _, lower in ways):
                content.append((exit_, {}))
        inner = "".join(self.element("c", *one) for one in content)
        return f'<slot position="({x}, {y})">{inner}</slot>'

    def body(self):
        rows = ["".join(self.slot(x, y) for x, row in sorted(self.cells) if row == y) for y in reversed(range(self.height))]
        return "\n".join([
            f' <rule name="{RULES[self.plan.rule]}"/>',
            " <slots>", *(f"  {row}" for row in rows), " </slots>",
            " <goals>", *(f"  {self.element('goal', *goal)}" for goal in self.goals), " </goals>",
            " <extensions/>", "</session>", ""])

    def text(self):
        first, second, third = self.stars
        window = 8 if self.plan.board.deep else self.height
        head = (f'<session level_number="{self.number}" width="{self.plan.board.width}" height="{window}"'
                f' first_star_score="{first}" second_star_score="{second}" third_star_score="{third}"'
                f' moves_count="{self.moves}" color_count="{self.plan.colours}" deepIndex="{self.plan.board.deep}">\n')
        return head + self.body()

    def mark(self):
        """Another one for each level that plays or should be won otherwise."""
        return f"{zlib.crc32(f'{self.plan.colours} {self.plan.wins} {self.body()}'.encode()):08x}"
