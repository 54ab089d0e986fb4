#!/usr/bin/env python3
"""Every sound of Lorvane, written from notes and parameters.

    make.py                write all sounds, then measure them
    make.py pop_1 saw      write only these
    make.py --check        only measure

README.md says how they should sound. Needs the Debian packages fluidsynth,
fluid-soundfont-gm, sox and vorbis-tools.
To use another General MIDI soundfont, set SOUNDFONT to its file.

An effect is one call in the chapter "The effects": a name, a kind (how loud) and
its layers. Each layer begins with the second at which it starts; vol is its peak
against the other layers:

    sound('teacup_open', PLAIN,
          strike(0, 'C6', 'china'),                something is struck
          air(.02, .15, 900, 3000, vol=.2),        air, cloth, paper or water moves
          play(.05, 'celesta', 'F5 A5', .08))      an instrument plays notes
"""
import array
import functools
import itertools
import math
import multiprocessing
import operator
import os
import random
import re
import struct
import subprocess
import sys
import tempfile
import wave

HERE = os.path.dirname(os.path.abspath(__file__))
RATE = 44100

# Loudness in dB as it is heard in the game (as the ear weighs it, loudest 0.1 s). The more often, the quieter; but a
# group of chips is heard over the music, and no button over the chips.
PRIZE, EVENT, PLAIN, OFTEN, TINY = -16, -17.5, -19, -20.5, -26
BOARD = 7             # the board plays its effects at half volume, so their files are louder,
LOUDEST = -12         # as far as their peaks leave room
MUSIC = -25           # a whole loop
PEAK = -2             # dB; no sample goes above
PAUSE = .125          # the game stops an effect 0.09 s before its end: there it is silent

# Notes of the effects: F G A C D. The music adds only B flat, never E.
SCALE = [name + str(octave) for octave in range(2, 9) for name in 'CDFGA']

# How things sound when struck: hardness, then (partial, loudness, seconds until it is gone).
MATTER = {
    'wood':  (.30, [(1, 1, .16), (2.42, .55, .09), (4.3, .3, .05), (6.2, .15, .03)]),
    'box':   (.25, [(1, 1, .18), (1.58, .7, .14), (2.31, .6, .10), (3.7, .35, .07), (5.3, .2, .04)]),
    'clay':  (.35, [(1, 1, .18), (1.93, .6, .13), (3.2, .4, .08), (4.9, .2, .05)]),
    'china': (.50, [(1, 1, .45), (1.005, .5, .40), (2.31, .6, .28), (3.9, .4, .18), (5.6, .2, .10)]),
    'glass': (.50, [(1, 1, .60), (1.004, .5, .50), (2.75, .5, .35), (5.2, .25, .20)]),
    'steel': (.40, [(1, .8, .36), (1.49, .7, .34), (2.11, .8, .28), (2.93, .5, .22), (4.1, .35, .16), (6.3, .2, .1)]),
    'tin':   (.45, [(1, .8, .20), (1.71, .7, .18), (2.6, .6, .14), (3.8, .4, .10), (5.4, .25, .07)]),
    'gold':  (.45, [(1, 1, .70), (1.003, .4, .60), (2.76, .55, .40), (5.4, .3, .22)]),
}

# Instruments of the soundfont: (bank, program, highest frequency in the effects).
INSTRUMENTS = {
    'marimba': (0, 12, 8000), 'kalimba': (0, 108, 6000), 'celesta': (0, 8, 7000),
    'vibes': (0, 11, 6000), 'glock': (0, 9, 4500), 'guitar': (0, 24, 7000),
    'ukulele': (8, 24, 7000), 'pizzicato': (0, 45, 6000), 'harp': (0, 46, 7000),
    'bass': (0, 32, 3000), 'brushes': ('drums', 40, 7000),
}


# ================================================================ Tools

def key(note):
    """'F5' -> its MIDI number."""
    name, flat, octave = re.fullmatch(r'([A-G])(b?)(\d)', note).groups()
    return 12 + 12 * int(octave) + dict(C=0, D=2, E=4, F=5, G=7, A=9, B=11)[name] - len(flat)


def hz(note):
    return 440 * 2 ** ((key(note) - 69) / 12)


def place(name):
    """The file of a sound: music lies here, effects in SFX."""
    return os.path.join(HERE, '' if name in MUSICS else 'SFX', name + '.ogg')


def run(*command):
    subprocess.run([str(part) for part in command], check=True,
                   stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)


@functools.lru_cache(None)
def soundfont():
    if os.environ.get('SOUNDFONT'):
        return os.environ['SOUNDFONT']
    files = subprocess.run(['dpkg', '-L', 'fluid-soundfont-gm'], capture_output=True, text=True)
    return next(line for line in files.stdout.split('\n') if line.endswith('_GM.sf2'))


def perform(instrument, notes, path, pan=64, room=0, tail=4):
    """The soundfont plays [(second, length, key, velocity)] into a WAV file."""
    bank, program, _ = INSTRUMENTS[instrument]
    channel, bank = (9, 0) if bank == 'drums' else (0, bank)
    events = [(0, 0, [0xB0 + channel, 0, bank]), (0, 1, [0xC0 + channel, program]),
              (0, 2, [0xB0 + channel, 91, room]), (0, 2, [0xB0 + channel, 10, pan])]
    for start, length, number, velocity in notes:
        events += [(start, 4, [0x90 + channel, number, max(1, min(127, round(velocity)))]),
                   (start + length, 3, [0x80 + channel, number, 0])]
    events.append((max(e[0] for e in events) + tail, 5, [0xB0 + channel, 1, 0]))
    data, now = b'\0\xff\x51\x03' + (10 ** 6).to_bytes(3, 'big'), 0
    for second, _, message in sorted(events):
        wait, now = round(second * 9600) - now, round(second * 9600)
        count = [wait & 127]
        while wait := wait >> 7:
            count.append(wait & 127 | 128)
        data += bytes(count[::-1]) + bytes(message)
    data += b'\0\xff\x2f\0'
    with open(path + '.mid', 'wb') as file:
        file.write(b'MThd' + struct.pack('>IHHH', 6, 0, 1, 9600) +
                   b'MTrk' + struct.pack('>I', len(data)) + data)
    run('fluidsynth', '-q', '-ni', '-C', 0, '-R', int(room > 0), '-g', .7, '-r', RATE,
        '-o', 'synth.reverb.room-size=0.55', '-o', 'synth.reverb.damp=0.45',
        '-o', 'synth.reverb.width=0.9', '-o', 'synth.reverb.level=0.7',
        '-O', 's24', '-T', 'wav', '-F', path, soundfont(), path + '.mid')


def read(path):
    """The samples of a 16-bit WAV file, all channels in turn."""
    with wave.open(path) as file:
        return array.array('h', file.readframes(file.getnframes()))


def write(path, x):
    with wave.open(path, 'wb') as file:
        file.setparams((1, 2, RATE, 0, 'NONE', ''))
        file.writeframes(array.array('h', [round(v * 32767) for v in x]).tobytes())


def biquad(x, b0, b1, b2, a0, a1, a2):
    b0, b1, b2, a1, a2 = b0 / a0, b1 / a0, b2 / a0, a1 / a0, a2 / a0
    y, p, q = [], 0, 0
    for v in x:
        w = b0 * v + p
        p, q = b1 * v - a1 * w + q, b2 * v - a2 * w
        y.append(w)
    return y


def cut(x, low=None, high=None):
    """Take away what lies below `low` and above `high` Hz (12 dB per octave)."""
    for freq, sign in ((low, 1), (high, -1)):
        if freq:
            w = 2 * math.pi * freq / RATE
            c, s = math.cos(w), math.sin(w) / 1.414
            b = (1 + sign * c) / 2
            x = biquad(x, b, -sign * 2 * b, b, 1 + s, -2 * c, 1 - s)
    return x


# The two filters of ITU-R BS.1770: how the ear weighs high and low.
EAR = [(1.5308412, -2.6509799, 1.1690790, 1, -1.6636551, .7125954),
       (1, -2, 1, 1, -1.9891696, .9891991)]


def loudness(x):
    """The loudest 0.1 s of an effect in dB, on a phone's small speaker."""
    x = cut(x, 300)
    for stage in EAR:
        x = biquad(x, *stage)
    step = RATE // 100
    sums = [sum(v * v for v in x[i:i + step]) for i in range(0, len(x), step)]
    return 10 * math.log10(max(sum(sums[i:i + 10]) for i in range(len(sums))) / step / 10 + 1e-12) - .7


# ================================================================ Layers

chance = random.Random()        # set anew from each sound's name: it always comes out the same


def layer(draw):
    """Defined as draw(out, at, ...), used as layer(at, ...)."""
    @functools.wraps(draw)
    def written(at, *args, **named):
        return lambda out: draw(out, at, *args, **named)
    return written


def add(out, at, samples, vol):
    """Lay samples into the sound so that their peak is `vol`."""
    start, vol = round(at * RATE), vol / (max(map(abs, samples)) or 1)
    out.extend([0] * (start + len(samples) - len(out)))
    for i, v in enumerate(samples, start):
        out[i] += v * vol


def shape(n, rise):
    """Loudness over time: it grows for the share `rise` of the length, then falls to nothing."""
    top = max(int(n * rise), 90)
    for i in range(n):
        yield math.sin(i / top * 1.5708) ** 1.5 if i < top else (1 - (i - top) / (n - top)) ** 2.5


@layer
def strike(out, at, note, matter='wood', vol=1, ring=1):
    """Something made of `matter` is struck. ring: how long it sounds, against the usual."""
    hard, partials = MATTER[matter]
    y, noise = [0] * max(400, int(partials[0][2] * ring * RATE)), 0
    for partial, loud, seconds in partials:
        freq, n = hz(note) * partial, int(seconds * ring * RATE)
        if freq < 8500:
            fade, turn = 10 ** (-3 / n), 2 * math.pi * freq / RATE
            c, d = 2 * fade * math.cos(turn), fade * fade
            a, b = 0, fade * math.sin(turn) * loud / (1 + (freq / 7000) ** 2)
            for i in range(n):
                y[i] += a
                a, b = b, c * b - d * a
    for i in range(400):                                # the moment of touch
        noise += hard * (chance.uniform(-1, 1) - noise)
        y[i] = (y[i] + 1.5 * noise * (1 - i / 400) ** 4) * min(1, i / 40)
    add(out, at, y, vol)


@layer
def air(out, at, length, start, end, vol=1, rise=.3, width=.8, grit=0, teeth=0):
    """Noise in a band that moves from `start` to `end` Hz: air, cloth, paper, water.
    grit: grains a second (crackle, tearing). teeth: strokes a second (saw)."""
    n, y, grain, low, band, low2, band2 = int(length * RATE), [], 0, 0, 0, 0, 0
    for i, loud in enumerate(shape(n, rise)):
        if i % 32 == 0:
            g = math.tan(math.pi * start * (end / start) ** (i / n) / RATE)
            a = 1 / (1 + g * (g + width))
        v = chance.uniform(-1, 1) * loud
        if grit:
            grain = grain * .985 + (chance.random() if chance.random() < grit / RATE else 0)
            v *= min(grain, 1.2)
        if teeth:
            v *= (1 - i * teeth / RATE % 1) ** 2
        p = a * (g * (v - low) + band)                  # the same band filter twice
        low, band = low + 2 * g * p, 2 * p - band
        q = a * (g * (width * p - low2) + band2)
        low2, band2 = low2 + 2 * g * q, 2 * q - band2
        y.append(q)
    add(out, at, y, vol)


@layer
def slide(out, at, length, start, end, vol=1, rise=.1, bend=1, wobble=0, warm=.15):
    """A tone slides from note to note. bend: above 1 it hurries at the end. wobble: times
    a second. warm: how much of its octave."""
    n, phase, y, low, high = int(length * RATE), 0, [], hz(start), hz(end)
    for i, loud in enumerate(shape(n, rise)):
        freq = low * (high / low) ** ((i / n) ** bend)
        phase += 2 * math.pi * freq * (1 + .03 * math.sin(6.2832 * wobble * i / RATE)) / RATE
        y.append((math.sin(phase) + warm * math.sin(2 * phase)) * loud)
    add(out, at, y, vol)


@layer
def bubble(out, at, note, vol=1, length=.12, depth=.45):
    """A drop or a pop: the tone jumps up into its note."""
    n, phase, y = int(length * RATE), 0, []
    for i in range(n):
        phase += 2 * math.pi * hz(note) * (1 - depth * math.exp(-i / RATE / .005)) / RATE
        y.append(math.sin(phase) * 10 ** (-3 * i / n) * min(1, i / 80))
    add(out, at, y, vol)


@layer
def thump(out, at, note='F3', vol=1, length=.35):
    """A soft, deep blow. Its overtones keep it audible on a phone."""
    n, phase, y = int(length * RATE), 0, []
    for i in range(n):
        phase += 2 * math.pi * hz(note) * (1 + 2.2 * math.exp(-i / RATE / .03)) / RATE
        y.append(math.tanh(2 * math.sin(phase) * 10 ** (-2.2 * i / n)) * min(1, i / 130) * (1 - i / n))
    add(out, at, cut(y, high=2200), vol)


@functools.lru_cache(None)
def sample(instrument, note):
    """One note of an instrument."""
    with tempfile.TemporaryDirectory() as folder:
        path = os.path.join(folder, 'note.wav')
        perform(instrument, [(0, 2, key(note), 88)], path, tail=.2)
        tune = '-10c' if instrument == 'celesta' and key(note) in range(84, 91) else '0c'
        run('sox', '-R', path, '-b', 16, path + '.wav', 'remix', 1, 'gain', '-n', -1, 'speed', tune)
        x = cut([v / 32768 for v in read(path + '.wav')], high=INSTRUMENTS[instrument][2])
    first = max(0, next(i for i, v in enumerate(x) if abs(v) > .02) - 40)
    return [v * min(1, i / 40) for i, v in enumerate(x[first:])]


@layer
def play(out, at, instrument, notes, step=.08, vol=1, length=.4, grow=0):
    """An instrument plays notes in turn ('F5 A5'), or together with step=0. grow: louder by note."""
    for i, note in enumerate(notes.split()):
        x = sample(instrument, note)[:int(length * RATE)]
        fade = int(.7 * len(x))
        for j in range(1, fade + 1):
            x[-j] *= (j / fade) ** 1.5
        add(out, at + i * step, x, vol * (1 + grow * i))


@layer
def scatter(out, at, span, count, lowest, highest, make):
    """`count` small layers make(at, note, vol) within `span` seconds, on random notes of the scale."""
    notes = SCALE[SCALE.index(lowest):SCALE.index(highest) + 1]
    for i in range(count):
        later = ((i + chance.random()) / count) ** 1.3
        make(at + span * later, chance.choice(notes), (1 - .7 * later) * chance.uniform(.5, 1))(out)


def shards(at, matter, span=.2, count=6, vol=.4, lowest='C6', highest='F7', ring=.5):
    """Bits of something fly about."""
    return scatter(at, span, count, lowest, highest,
                   lambda when, note, loud: strike(when, note, matter, loud * vol, ring))


def bubbles(at, span=.3, count=5, vol=.5, lowest='C5', highest='F6'):
    return scatter(at, span, count, lowest, highest,
                   lambda when, note, loud: bubble(when, note, loud * vol, .09))


@layer
def chime(out, at, notes, step=.08, vol=1, length=.5, grow=0):
    """The golden bells of the weather vane: the voice of all that is won."""
    play(at, 'celesta', notes, step, vol, length, grow)(out)
    for i, note in enumerate(notes.split()):
        strike(at + i * step, note, 'gold', vol * .3 * (1 + grow * i), length)(out)


def sparkle(at, span=.35, count=7, vol=.12):
    """The shine of all that is won."""
    return shards(at, 'glass', span, count, vol, 'F6', 'F7', .7)


def echo(x, wet):
    """One small, warm room for all effects."""
    y = [0] * (len(x) + int(.3 * RATE))
    for delay, back in ((1309, .70), (1637, .66), (1811, .62), (1931, .6)):
        line, damp = [0] * delay, 0
        for i in range(len(y)):
            v = line[i % delay]
            damp += .45 * (v - damp)
            line[i % delay] = (x[i] if i < len(x) else 0) + back * damp
            y[i] += v * .3
    for delay in (241, 83):
        line = [0] * delay
        for i, v in enumerate(y):
            old = line[i % delay]
            line[i % delay] = v + .6 * old
            y[i] = old - .6 * line[i % delay]
    return [a + wet * b for a, b in zip(x + [0] * (len(y) - len(x)), y)]


# ================================================================ The effects

SOUNDS = {}


def sound(name, kind, *layers, room=.15):
    SOUNDS[name] = kind, layers, room


def board(name, kind, *layers, room=.15):
    """An effect of the board, which AudioAssistant plays."""
    sound(name, min(kind + BOARD, LOUDEST), *layers, room=room)


# --- Chips on the board

for size, note in enumerate('F5 G5 A5 C6 D6'.split(), 1):
    board(f'pop_{size}', OFTEN,
          bubble(0, note), play(0, 'kalimba', note, vol=.6, length=.2), strike(0, 'F6', 'wood', .12, .4),
          sparkle(.03, .15, size, .02 * size), room=.05)

for size, note in enumerate('F5 G5 A5 C6 D6 F6 G6 A6'.split(), 1):      # one chip after the other reaches its goal
    board(f'collect_{size}', TINY + 2, play(0, 'celesta', note, length=.15), strike(0, note, 'gold', .2, .3), room=.05)

for number, note in enumerate('D4 F4 G4'.split(), 1):
    board(f'land_{number}', TINY - 2, strike(0, note, 'wood', ring=.7), air(0, .05, 600, 350, .25, 0), room=0)

board('press', TINY, strike(0, 'C5', 'wood', ring=.5), room=0)
board('wrong', OFTEN,
      play(0, 'marimba', 'A4 F4', .09, .7, .12), strike(0, 'A4', 'box', .6), strike(.09, 'F4', 'box', .6), room=.05)
board('bubble', OFTEN,
      bubble(0, 'C6', length=.1, depth=.3), bubble(.035, 'F6', .5, .08), strike(0, 'F6', 'glass', .12, .15))
board('board_shuffle', PLAIN,                   # no group is left: the chips change places
      play(0, 'kalimba', 'C6 A5 F5 D5 C5 F5 A5 C6', .05, .7, .18),
      air(0, .5, 600, 1800, .25, .5), shards(0, 'wood', .4, 8, .25, 'C5', 'C6'))
for number, notes in enumerate(('F5 C6', 'C6 D6', 'D6 A6'), 1):         # one after the other: the vane motif
    board(f'star_{number}', EVENT,
          chime(0, notes, .09, 1, .4 + .15 * number, grow=.2), play(0, 'marimba', notes, .09, .7, .3),
          *[play(.09, 'marimba', 'F4 A4 C5 F5', 0, .3, .7)] * (number == 3),
          sparkle(.1, .15 * number, 3 * number))

# --- Power-ups

board('rocket', EVENT,
      air(0, .45, 600, 3400, .8, .35), slide(0, .4, 'F4', 'C6', .45, .3, .7),
      strike(0, 'F4', 'box', .4), air(.02, .38, 3000, 4500, .25, .3, grit=500))
for number, (note, box) in enumerate((('F3', 'F4'), ('G3', 'D4'), ('D3', 'G4')), 1):
    board(f'bomb_{number}', EVENT,
          thump(0, note, 1, .4), air(0, .35, 1800, 350, .7, 0), strike(0, box, 'box', .4),
          shards(.03, 'wood', .2, 5, .25, 'C5', 'C6'))
board('battery', EVENT,
      chime(0, 'F5 A5 C6 D6 F6', .045, .7, .3, .1), slide(0, .35, 'F4', 'F5', .35, .2, wobble=45),
      air(0, .35, 2500, 4000, .3, .3, grit=350))
board('BombDestroying02', PRIZE,                # two bombs at once
      thump(0, 'F3', 1, .6), thump(.06, 'A3', .5, .4), air(0, .6, 2000, 300, .8, 0),
      play(0, 'marimba', 'F3 C4 F4', 0, .35, .6), shards(.04, 'box', .4, 9, .35, 'C4', 'C6'), room=.25)
board('mix_rocket_rocket', EVENT,
      air(0, .55, 500, 3800, .8, .35), slide(0, .5, 'F4', 'F5', .4, .3, .7), slide(.04, .5, 'C5', 'C6', .4, .3, .7),
      thump(0, 'A3', .4, .2))
board('mix_rocket_bomb', PRIZE,
      thump(0, 'F3', 1, .45), air(0, .6, 500, 3200, .9, .3), slide(.03, .5, 'F4', 'C6', .35, .3, .7),
      shards(.05, 'wood', .3, 6, .25, 'C5', 'C6'))
board('mix_bomb_bomb', EVENT,                   # 0.5 s of swelling, then BombDestroying02
      play(0, 'marimba', 'F4 A4 C5 D5 F5 A5 C6', .065, .3, .15, .3), air(0, .48, 300, 2000, .5, .9),
      slide(0, .48, 'F3', 'F4', .5, .9, 2), room=.05)
board('mix_battery_rocket', EVENT,
      chime(0, 'F5 A5 C6 D6 F6', .045, .6, .3, .1), air(.08, .5, 600, 3500, .8, .4),
      slide(.08, .45, 'F4', 'F5', .4, .3, wobble=45))
board('mix_battery_bomb', PRIZE,
      chime(0, 'F5 A5 C6 D6 F6', .045, .5, .3, .1), thump(.12, 'F3', 1, .45),
      air(.12, .4, 1800, 350, .7, 0), air(0, .4, 2500, 4000, .25, .3, grit=350))
board('mix_battery_battery', PRIZE,             # the blast comes after 1 s
      chime(0, 'F4 A4 C5 D5 F5 A5 C6 D6 F6 A6', .098, .25, .3, .12),
      slide(0, 1, 'F4', 'F5', .35, .95, 2, wobble=30), air(0, 1, 400, 2800, .3, .95),
      thump(1, 'F3', 1, .36), air(1, .35, 2400, 350, .7, 0), sparkle(1, .2), room=.1)
board('booster_generate', PLAIN,
      chime(0, 'C5 F5 A5 C6', .05, .7, .3), air(0, .22, 800, 3200, .35, .8), bubble(.2, 'F5', .8), sparkle(.2, .15, 4))

# --- Tools

sound('Hammer', EVENT - 1,
      strike(0, 'F4', 'box', .8), strike(0, 'C5', 'wood', .7), thump(0, 'A3', .3, .16), strike(0, 'C6', 'steel', .25, .5),
      shards(.03, 'wood', .15, 4, .3, 'F5', 'F6'))
sound('saw', PLAIN, *[
      air(.22 * stroke, .21, start, end, vol, .45, .7, teeth=teeth) for stroke in range(4)
      for start, end, vol, teeth in [((1300, 1900, 1, 105), (1800, 1200, .9, 90))[stroke % 2], (450, 480, .4, 90)]])
sound('scraper', PLAIN,
      air(0, .75, 1300, 2800, 1, .5, .7, grit=700), shards(.2, 'clay', .6, 9, .25, 'F5', 'F6', .4),
      strike(.74, 'F5', 'tin', .3, .5))
sound('Shuffle', EVENT,                         # the pinwheel
      play(0, 'kalimba', 'F5 C5 G5 D5 A5 F5 C6 A5 D6 F6', .055, .7, .2), air(0, .6, 500, 2800, .4, .5, .6),
      shards(0, 'wood', .5, 8, .25, 'C5', 'C6'))
sound('collect_energy', EVENT,
      play(0, 'harp', 'F4 A4 C5 D5 F5 A5 C6', .045, .7, .5), chime(.27, 'C6 F6', .07, .5, .4), sparkle(.3))

# --- Blockers

board('balloon_move', OFTEN, slide(0, .22, 'C5', 'F5', 1, .3), air(0, .2, 800, 1700, .3, .4))
board('balloon_collect', PLAIN,
      slide(0, .12, 'F5', 'C6', .4, .5, wobble=35), bubble(.11, 'C6'), chime(.13, 'F6', vol=.6, length=.3))
board('cactus_collect', PLAIN, strike(0, 'F4', 'clay', .8), chime(.05, 'A5 D6', .08, .8, .3))
board('boltnut_move', PLAIN - 2,
      *[strike(.065 * i, note, 'tin', .8, .4) for i, note in enumerate(('A5', 'C6', 'D6'))],
      air(0, .2, 900, 1400, .2, .4, grit=300))
board('boltnut_destroy', PLAIN,
      strike(0, 'F5', 'steel', 1, .7), slide(.03, .35, 'F4', 'F5', .4, .1, wobble=20), strike(.3, 'C6', 'tin', .25, .5))
board('bubble_shoot', OFTEN, air(0, .08, 1200, 600, .35, .1), bubble(.03, 'A5', 1, .15, .5))
board('generate_bubble', PLAIN,
      air(0, .15, 800, 1800, .5, .4, grit=500),
      *[bubble(.07 * i + .07, note, .6 + .1 * i) for i, note in enumerate(('C5', 'F5', 'A5', 'C6'))])
board('foam_generate', OFTEN, air(0, .38, 2400, 4000, .5, .3, grit=450), bubbles(0, .3, 8, .7, 'F5', 'F6'))
board('concrete_shoot', PLAIN,
      thump(0, 'A3', .6, .14), bubble(0, 'F4', 1, .18, .5), air(.02, .14, 1300, 500, .6, 0, grit=600))
board('generate_giftbox', PLAIN,
      air(0, .12, 2400, 3400, .5, .3, grit=400), strike(.06, 'F4', 'box', .5), chime(.1, 'F5 C6', .07, .9, .3))
board('chest_close', PLAIN, strike(0, 'F4', 'box'), air(0, .06, 900, 450, .3, 0), strike(.08, 'C6', 'tin', .3, .4))
board('treasurechest_hit', PLAIN,
      strike(0, 'F4', 'box'), thump(0, 'A3', .3, .15), shards(.03, 'gold', .12, 4, .25, 'F6', 'D7', .3))
board('coinsafe_open', PLAIN,
      strike(0, 'F5', 'steel', .7, .4), air(.05, .2, 500, 1100, .25, .5), chime(.12, 'C6 A6', .06, .5, .25))
board('coinsafe_close', PLAIN,
      strike(0, 'F4', 'steel', 1, .6), thump(0, 'A3', .5, .18), strike(.09, 'F5', 'tin', .5, .4))
board('coinsafe_destroy', EVENT,
      strike(0, 'F4', 'steel'), thump(0, 'F3', .6, .3), air(0, .2, 1800, 450, .5, 0),
      shards(.06, 'gold', .4, 10, .5, 'C6', 'C7', .4))
board('cuckooclock_show', PLAIN,
      strike(0, 'F5', 'wood', .5), slide(.04, .16, 'C6', 'C6', 1, .25), slide(.22, .22, 'A5', 'A5', 1, .25),
      air(.04, .14, 1050, 1050, .2, .2, .3), air(.22, .2, 880, 880, .2, .2, .3))
board('cuckooclock_destroy', EVENT,
      strike(0, 'C5', 'box'), shards(.02, 'wood', .25, 7, .6, 'C5', 'C6', .8),
      slide(.04, .35, 'A5', 'F4', .4, .1, wobble=22), strike(.06, 'F6', 'gold', .2, .5))
board('durian_open', PLAIN,
      strike(0, 'C5', 'wood', .7), shards(0, 'wood', .1, 4, .8, 'C5', 'F6', .5), air(0, .12, 2600, 1300, .6, 0, grit=350))
board('durian_destroy', PLAIN,
      shards(0, 'wood', .1, 4, .7, 'C5', 'C6', .6), air(0, .2, 1100, 2000, .6, .2, grit=400),
      bubble(.05, 'F5', .8), bubble(.12, 'A5', .7))
board('pineapple_destroy', PLAIN,
      strike(0, 'F4', 'wood', .8), air(0, .12, 2600, 1300, .8, 0, grit=350), bubble(.03, 'C5', .7))
board('goldbarcement_break', PLAIN,
      strike(0, 'F4', 'clay', .8), shards(0, 'clay', .18, 7, .7, 'F4', 'F5'), thump(0, 'A3', .4, .14),
      air(0, .18, 2000, 800, .6, 0, grit=350))
board('goldbarcement_collect', EVENT,
      strike(0, 'F5', 'gold'), chime(.07, 'C6 F6', .07, .7, .4), sparkle(.1, .2, 4))
board('ironcrate_destroy', EVENT,
      strike(0, 'F4', 'steel', 1, .8), strike(.05, 'C5', 'steel', .6, .7), thump(0, 'F3', .5, .25),
      shards(.04, 'tin', .2, 6, .35, 'C5', 'C6'))
board('lavalamp_break_lamp', PLAIN,
      strike(0, 'F6', 'glass', .6, .4), shards(0, 'glass', .16, 7, .5, 'C6', 'F7', .35), bubble(.05, 'C5', .8))
board('lavalamp_destroy', PLAIN,
      strike(0, 'F4', 'tin', .8), *[bubble(.08 * i + .05, note, .9, .15) for i, note in enumerate(('F4', 'A4', 'C5', 'F5'))],
      air(0, .3, 900, 500, .3, .1))
board('paintbucket_open', PLAIN, strike(0, 'C5', 'tin', .8), bubble(0, 'A5', .8), air(0, .06, 1600, 1000, .3, 0))
board('paintbucket_destroy', PLAIN,
      strike(0, 'A4', 'tin', .7), air(.02, .35, 2400, 900, .9, .1, 1.1, grit=900), bubbles(.05, .3, 5, .6, 'C5', 'C6'))
board('paperlantern_destroy', PLAIN,
      air(0, .22, 3000, 1800, .9, .1, grit=300), air(0, .28, 800, 400, .4, .1), chime(.05, 'C6 A5', .08, .4, .35))
board('teacup_open', PLAIN, strike(0, 'C6', 'china', .8, .5), strike(.07, 'A5', 'china', .5, .5))
board('teacup_destroy', PLAIN,
      strike(0, 'F5', 'china', .8, .6), shards(0, 'china', .25, 8, .6, 'F5', 'F6', .5), air(0, .12, 2600, 1500, .4, 0, grit=400))
board('vacuumcleaner_fill', OFTEN,
      slide(0, .17, 'F4', 'F5', .7, .6), air(0, .17, 800, 2800, .9, .7), bubble(.15, 'F5', .7, .09))
board('vacuumcleaner_activate', PLAIN,
      slide(0, .52, 'F3', 'F4', .5, .4, .6, 28, .6), air(0, .55, 700, 2200, .9, .4), strike(0, 'F4', 'box', .4))
board('wallpaper_rip', PLAIN - 1, air(0, .24, 2200, 4200, 1, .4, 1, grit=450), air(0, .2, 900, 1300, .3, .4, grit=450))
board('wallpaper_destroy', PLAIN,
      air(0, .35, 1800, 4200, 1, .5, 1, grit=450), air(.28, .16, 900, 450, .5, .2), strike(.3, 'F4', 'wood', .3))
board('woodconveyor_break', PLAIN,
      strike(0, 'A4', 'wood', .7), shards(0, 'wood', .12, 6, .8, 'C5', 'F6', .6), air(0, .08, 2400, 1400, .5, 0, grit=400))
board('woodconveyor_destroy', EVENT,
      strike(0, 'F4', 'box'), shards(.03, 'box', .3, 7, .8, 'F4', 'F5', .8), thump(0, 'F3', .4, .25),
      air(0, .15, 2000, 800, .6, 0, grit=500))

# What breaks most often stays short.
board('crate_hit', OFTEN, strike(0, 'F4', 'box', .9, .6), shards(.02, 'wood', .08, 4, .5, 'C5', 'F6', .5))
board('crate_destroy', OFTEN, strike(0, 'C4', 'box'), shards(.01, 'wood', .16, 8, .8, 'A4', 'F6', .6), thump(0, 'F3', .4, .14))
board('cup_hit', OFTEN, strike(0, 'A4', 'wood', .5, .5), bubble(.01, 'A4', .5, .1), air(0, .06, 1400, 900, .4, 0, grit=300))
board('toaster_pop', OFTEN, strike(0, 'C6', 'tin', .7, .4), slide(0, .09, 'F4', 'C5', .5, .4), bubble(.06, 'F5', .6, .1))
board('stone_destroy', OFTEN, strike(0, 'A4', 'clay', .8, .6), shards(0, 'clay', .12, 6, .7, 'A4', 'A5'))
board('giftbox_open', PLAIN, air(0, .1, 1600, 3200, .5, .2, grit=400), chime(.05, 'F5 A5 C6', .04, .6, .25))
board('lightbulb_on', OFTEN, strike(0, 'A6', 'glass', .5, .3), chime(.04, 'C6 F6', .05, .5, .2))
board('lightbulb_break', PLAIN, strike(0, 'F6', 'glass', .7, .4), shards(0, 'glass', .14, 6, .5, 'C6', 'F7', .35))
board('jewellerybox_open', PLAIN, strike(0, 'C5', 'box', .5, .5), chime(.06, 'A5 C6 F6', .05, .6, .3))
board('vase_hit', PLAIN, strike(0, 'A5', 'china', .9, .5), air(0, .12, 900, 2600, .3, .4))
board('vase_break', PLAIN, strike(0, 'C5', 'china', .8, .5), shards(0, 'china', .22, 9, .7, 'F5', 'F6', .5))
board('piggybank_hit', PLAIN, strike(0, 'F4', 'clay', .9, .8), shards(.03, 'gold', .12, 3, .25, 'F6', 'C7', .3))
board('piggybank_break', EVENT,
      strike(0, 'C4', 'clay'), shards(0, 'clay', .2, 8, .7, 'F4', 'F5'), shards(.05, 'gold', .25, 7, .35, 'F6', 'D7', .4))

# --- Buttons, windows, small things

sound('button_down', TINY, strike(0, 'C5', 'wood', ring=.7), bubble(0, 'C5', .5, .07), room=0)
sound('button_up', TINY, strike(0, 'F5', 'wood', ring=.7), bubble(0, 'F5', .5, .07), room=0)
sound('button_click', OFTEN - 2, strike(0, 'C5', 'wood', .7), bubble(.015, 'F5', 1, .13, .2), room=.05)
sound('window_appears', PLAIN - 5.5,
      air(0, .24, 600, 2200, .5, .5), play(.03, 'marimba', 'C5 F5', .08, length=.28), strike(.11, 'F5', 'wood', .3))
sound('card_open', PLAIN,                       # the picture shows after 0.35 s
      air(0, .38, 900, 3000, .5, .7), air(.24, .12, 3000, 2200, .4, .3, grit=400), chime(.35, 'F5 A5', .06, .9, .3))
sound('scroll_open', PLAIN - 2,
      air(0, .45, 1600, 3200, 1, .4, 1, teeth=34), air(0, .45, 800, 1400, .5, .4), strike(.44, 'F4', 'wood', .5))
sound('camera_shutter', PLAIN - 2,
      strike(0, 'F5', 'tin', .8, .4), air(0, .04, 3000, 2400, .5, 0), strike(.09, 'C5', 'tin', .8, .5),
      air(.09, .06, 2600, 1500, .5, 0), room=.05)
sound('single_knock', PLAIN - 2, strike(0, 'F4', 'box', .8), strike(0, 'C5', 'wood', .6))
sound('wheel_tick', TINY, strike(0, 'F5', 'wood', ring=.6), room=0)
sound('wheel_start', PLAIN,
      air(0, .5, 500, 2200, .5, .4),
      *[strike(when, note, 'wood', .8) for when, note in zip((0, .11, .2, .28, .35, .41), ('C5', 'D5', 'F5', 'G5', 'A5', 'C6'))])
board('goal_preview', PLAIN,
      air(0, .35, 600, 2000, .3, .4), play(0, 'marimba', 'F4 C5 D5', .11, .9, .3), chime(.22, 'D5', vol=.6, length=.35))

# --- Coins, prizes, furniture

sound('prize_tween', TINY, strike(0, 'C6', 'gold', .7, .2), strike(0, 'F6', 'wood', .4), room=0)
sound('coin_found_1', PLAIN,
      strike(0, 'A6', 'gold', .7, .35), strike(.05, 'F6', 'gold', 1, .55), strike(.11, 'C7', 'gold', .5, .4))
sound('money_spent_2', PLAIN,
      strike(0, 'C7', 'gold', .5, .3), strike(.05, 'A6', 'gold', .7, .35), strike(.1, 'F6', 'gold', .9, .4),
      strike(.11, 'C5', 'wood', .6))
sound('choose_decor', PLAIN - 2,
      air(0, .1, 1800, 2800, .3, .3), play(0, 'ukulele', 'F4 C5', .05, 1, .3), strike(0, 'F4', 'box', .3))
sound('show_furniture', EVENT,
      strike(0, 'F4', 'box', .8), thump(0, 'A3', .4, .16), air(0, .18, 1000, 500, .3, .1),
      chime(.07, 'F5 A5 C6', .05, .6, .45), sparkle(.12))
sound('generate_star', PRIZE,                   # the star has grown after 0.8 s
      slide(0, .8, 'F4', 'F5', .3, .96, 3), air(0, .8, 700, 3400, .3, .96),
      play(0, 'harp', 'F4 A4 C5 D5 F5 A5 C6', .11, .15, .35, .3), chime(.78, 'F5 C6 F6', 0, .6, .5), sparkle(.8, .3))
sound('tween_star', PLAIN, air(0, .4, 900, 3000, .4, .3), chime(0, 'C6 D6 F6 A6', .055, .7, .3), sparkle(.1, .3, 5))
sound('get_star', PRIZE,
      chime(0, 'F5 C6 D6 A6', .1, .8, .8), play(0, 'marimba', 'F5 C6 D6 A6', .1, .6, .4),
      play(.3, 'guitar', 'F4 A4 C5 F5', .012, .4, .85), sparkle(.3, .5, 9))
sound('win_prize', PRIZE,
      play(0, 'marimba', 'C5 F5 A5 C6 F6', .075, .8, .4), chime(0, 'C5 F5 A5 C6 F6', .075, .6, .7),
      play(.3, 'guitar', 'F4 A4 C5 F5 A5', .012, .45, .95), shards(.32, 'gold', .4, 6, .2, 'C6', 'C7', .5),
      sparkle(.3, .6, 9))
sound('starbox_open', PRIZE,
      strike(0, 'C5', 'tin', .5, .5), strike(.06, 'F4', 'box', .6), air(.05, .5, 600, 2800, .35, .6),
      play(.1, 'harp', 'F4 A4 C5 D5 F5 A5 C6', .05, .6, .7), chime(.45, 'F5 A5 C6', 0, .5, .7), sparkle(.4, .5, 9))
sound('room_dezeruru', PRIZE,                   # a whole room is finished
      play(0, 'harp', 'F4 G4 A4 C5 D5 F5 G5 A5 C6', .065, .5, .8), play(.55, 'vibes', 'F4 C5 D5 A5', .03, .5, .8),
      chime(.6, 'A5 C6 F6', .08, .4, .6), air(0, 1.2, 600, 3000, .2, .5), sparkle(.3, .9, 14))
sound('level_complete', PRIZE,                  # the vane motif: F C, D A
      play(0, 'marimba', 'F4 C5 D5 A5', .13, .9, .45), chime(0, 'F5 C6 D6 A6', .13, .45, .5),
      play(.52, 'guitar', 'F3 C4 F4 A4 C5 F5', .014, .7, .85), play(.52, 'marimba', 'F4 A4 C5 F5', 0, .5, .6),
      chime(.52, 'C6 F6', 0, .5, .8), strike(.52, 'F4', 'box', .3), sparkle(.55, .6, 10))
sound('level_failed', EVENT,
      play(0, 'marimba', 'C5 A4 G4 D4', .2, .9, .4), play(0, 'ukulele', 'C5 A4 G4', .2, .4, .3),
      play(.6, 'guitar', 'D3 A3 D4 F4', .03, .6, .8))


# ================================================================ The music

CHORDS = {              # bass and its companion, then three upper voices; no E, so that all effects fit
    'F': 'F C A C F', 'F9': 'F C A C G', 'F/A': 'A C F G C', 'Dm': 'D A A D F', 'Dm7': 'D A A C F',
    'Bb': 'Bb F D F A', 'Bb6': 'Bb F D F G', 'Bb9': 'Bb F D A C', 'Gm': 'G D Bb D F', 'Gm9': 'G D Bb F A',
    'C9': 'C G Bb D F', 'C4': 'C G Bb D G',
}
BRUSH = {'s': 40, 't': 38, 'k': 39}         # swirl, tap, slap


def low(tone):
    """The bass keeps between F2 and D3."""
    return key(tone + ('3' if tone in 'CD' else '2'))


def lead(names, lowest=55, highest=70):
    """Place the upper voices so that they move least, also from the last chord to the first."""
    def places(name):
        bass, _, *tones = name.split()
        for octaves in itertools.product((3, 4), repeat=3):
            keys = sorted(key(tone + str(octave)) for tone, octave in zip(tones, octaves))
            gaps = [b - a for a, b in zip(keys, keys[1:])]
            if keys[0] >= lowest and keys[2] <= highest and min(gaps) > 1 and max(gaps) < 10:
                yield [low(bass)] + keys

    def way(a, b):
        moves = [y - x for x, y in zip(a, b)]
        parallel = sum(moves[i] * moves[j] > 0 and (a[j] - a[i]) % 12 == (b[j] - b[i]) % 12 in (0, 7)
                       for i, j in itertools.combinations(range(4), 2))
        return sum(abs(move) ** 1.3 for move in moves[1:]) + 9 * parallel
    best = None
    for start in places(names[0]):
        paths = {tuple(start): (0, [start])}
        for name in names[1:] + names[:1]:
            paths = {tuple(keys): min((cost + way(path[-1], keys), path + [keys]) for cost, path in paths.values())
                     for keys in places(name)}
        if tuple(start) in paths and (best is None or paths[tuple(start)] < best):
            best = paths[tuple(start)]
    return [keys[1:] for keys in best[1][:-1]]


class Song:
    """A loop: chords (one a bar), then parts, each with tunes and patterns."""

    def __init__(self, tempo, beats, swing, chords):
        self.beat, self.beats, self.swing, self.parts = 60 / tempo, beats, swing, []
        self.chords = [CHORDS[name] for name in chords.replace('|', ' ').split()]
        self.upper = lead(self.chords)

    def part(self, instrument, level, pan=64, room=40, tone=''):
        """level: dB against the whole. pan: 0 left, 127 right. tone: filters of sox."""
        self.parts.append((instrument, level, pan, room, tone, []))
        return self

    def note(self, beat, beats, number, loud):
        whole, rest = divmod(beat, 1)               # swing: the second half of a beat comes later
        rest = rest * 2 * self.swing if rest < .5 else self.swing + (rest - .5) * 2 * (1 - self.swing)
        early = .05 if self.parts[-1][0] == 'pizzicato' else 0      # a whole section speaks late
        second = .06 + (whole + rest) * self.beat - early + chance.uniform(0, .010)
        self.parts[-1][-1].append((second, beats * self.beat, number, loud + chance.uniform(-5, 5)))

    def tune(self, bar, text, loud=80):
        """Notes from a bar on: 'F4 C5:.5 -:1.5 | ...' (beats after the colon, - is a rest)."""
        for bar, notes in enumerate(text.split('|'), bar - 1):
            beat = 0
            for name, _, beats in (word.partition(':') for word in notes.split()):
                beats = float(beats or 1)
                if name != '-':
                    self.note(bar * self.beats + beat, beats * .96, key(name),
                              loud + 6 * (beat == 0) + .5 * (key(name) - 72))
                beat += beats
            assert beat == self.beats, (bar + 1, notes)
        return self

    def steps(self, first, last, patterns, loud=60, hold=1):
        """Patterns of half beats, a bar each, in turn: 1 2 3 upper voices, * all three, 0 bass,
        5 its companion, n a step before the next bass, letters of BRUSH. hold: beats."""
        patterns = patterns.split()
        for bar in range(first - 1, last):
            bass, other = map(low, self.chords[bar].split()[:2])
            after = low(self.chords[(bar + 1) % len(self.chords)].split()[0])
            near = {41: 43, 43: 45, 45: 43, 46: 45, 48: 46, 50: 48}[after]
            for step, sign in enumerate(patterns[(bar - first + 1) % len(patterns)]):
                keys = {'.': [], '*': self.upper[bar], '0': [bass], '5': [other], 'n': [near]}.get(sign)
                if keys is None:
                    keys = [BRUSH[sign]] if sign in BRUSH else [self.upper[bar][int(sign) - 1]]
                for i, number in enumerate(keys):
                    self.note(bar * self.beats + step / 2 + i * .02, hold, number,
                              loud + 5 * (step == 0) - 4 * (step % 2))
        return self


def menu():
    """Home: a slow waltz. A (16 bars), B (16), a short A (8)."""
    return (Song(92, 3, .5, """
        F9 F Dm Dm7 | Bb Bb6 C9 C4 | F/A Bb Gm C9 | Dm7 Bb9 C9 F
        Bb F/A Gm F | Bb C9 Dm Dm7 | Gm9 Gm F/A F9 | Bb Gm C9 C4
        F9 F Dm Bb9 | Gm C9 F C9""")
        .part('vibes', 0, 70, 80)
        .tune(1, """F4 C5 D5 | A5:2 G5 | F5:2 D5 | C5:3 | F4 C5 D5 | G5:2 F5 | D5:2 C5 | G4:3
                  | A4 C5 F5 | A5:2 F5 | G5:2 D5 | F5:2 D5 | C5 D5 F5 | A5:1.5 G5:.5 F5 | G5:2 C5 | F5:3""")
        .tune(33, """F4 C5 D5 | A5:2 G5 | F5:2 D5 | C5:2 D5 | F5:2 D5 | G4:2 C5 | F4:3 | D5 C5 G4""")
        .part('guitar', 1, 52, 70)
        .tune(17, """D5:1.5 C5:.5 D5 | F5:2 C5 | Bb4:1.5 A4:.5 Bb4 | A4:2 C5 | D5:1.5 F5:.5 G5 | G5:2 F5 | A5:2 F5 | D5:3
                   | G5:1.5 A5:.5 Bb5 | G5:2 D5 | C5:1.5 D5:.5 F5 | A5:3 | G5 F5 D5 | F5 D5 Bb4 | C5:3 | -:3""")
        .part('marimba', -6, 84, 60)
        .tune(4, '- F4:.5 A4:.5 C5:.5 A4:.5')
        .tune(8, '- D4:.5 F4:.5 G4:.5 Bb4:.5')
        .tune(16, '- A4:.5 C5:.5 D5:.5 F5:.5')
        .steps(17, 31, '..1.2. ..2.3.', 62, .5)
        .tune(32, 'G4 Bb4:.5 D5:.5 F5:.5 G5:.5')
        .tune(39, '- A4:.5 C5:.5 D5:.5 C5:.5')
        .part('guitar', -7, 40, 60, 'highpass 130')
        .steps(1, 16, '.12321 .13231', 58, 2.5).steps(17, 32, '.1232. .2123.', 54, 2).steps(33, 40, '.12321 .13231', 58, 2.5)
        .part('ukulele', -12, 92, 40, 'highpass 280')
        .steps(9, 16, '..*.*.', 48, .6).steps(17, 31, '..*.*. ..*...', 50, .7).steps(33, 38, '..*.*.', 48, .6)
        .part('celesta', -12, 100, 90)
        .tune(16, '-:2 C6:.5 F6:.5').tune(28, '- C6:.5 D6:.5 F6').tune(32, '-:1.5 C6:.5 A5:.5 G5:.5').tune(39, '-:2 C6')
        .part('bass', -4, 64, 15, 'lowpass 1800')
        .steps(1, 16, '0..... 0..... 0..... 0...n.', 74, 2.6).steps(17, 32, '0...5. 0.....', 74, 1.8)
        .steps(33, 40, '0..... 0...n.', 74, 2.4)
        .part('brushes', -13, 76, 40, 'highpass 250 lowpass 6500')
        .steps(5, 16, 's...t.', 50, .4).steps(17, 32, 's.t.t.', 54, .4).steps(33, 38, 's...t.', 50, .4))


def game():
    """The board: light and curious, with gaps for the taps. A (16 bars), B (16)."""
    return (Song(104, 4, .57, """
        F9 F Bb9 Bb | F9 F/A Gm C9 | Dm Dm7 Bb9 Bb | F/A Bb Gm9 C4
        Bb Bb9 F/A F | Gm Gm9 F F9 | Bb C9 Dm Dm7 | Gm F/A Bb9 C9""")
        .part('marimba', 0, 58, 50)
        .tune(1, """F4:.5 C5:.5 -:.5 D5:.5 A5 - | G5:.5 F5:.5 -:.5 D5:.5 C5 - | -:4 | -:4
                  | F4:.5 C5:.5 -:.5 D5:.5 A5 - | C6:.5 A5:.5 -:.5 F5:.5 G5 - | -:4 | -:4
                  | D5:.5 F5:.5 -:.5 A5:.5 G5 - | F5:.5 D5:.5 -:.5 C5:.5 D5 - | -:4 | -:4
                  | C5:.5 F5:.5 -:.5 A5:.5 C6 - | A5:.5 F5:.5 -:.5 D5:.5 F5 - | D5:.5 F5:.5 -:.5 G5:.5 A5 F5 | G5 -:3""")
        .steps(17, 31, '1..2..3. .2.1..2.', 58, .5)
        .part('pizzicato', -3, 82, 60)
        .tune(3, '- D4:.5 F4:.5 A4 - | G4:.5 F4:.5 -:.5 D4:.5 F4 -')
        .tune(7, '- G4:.5 Bb4:.5 D5 - | C5:.5 Bb4:.5 -:.5 G4:.5 F4 -')
        .tune(11, '- D4:.5 F4:.5 C5 - | A4:.5 F4:.5 -:.5 D4:.5 F4 -')
        .tune(16, '- D4:.5 F4:.5 G4 Bb4')
        .steps(17, 32, '....*... ........', 56, .4)
        .part('guitar', 0, 50, 60)
        .tune(17, """D5:1.5 F5:.5 A5:2 | G5 F5 D5 - | C5:1.5 F5:.5 G5:2 | F5 C5:2 - | Bb4:1.5 D5:.5 F5:2 | G5 F5 D5 -
                   | C5:1.5 D5:.5 F5:2 | G5:3 - | D5:1.5 F5:.5 A5:2 | G5 F5 D5 - | A5:1.5 C6:.5 A5:2 | G5 F5 D5 -
                   | Bb4 D5 F5:2 | G5:1.5 F5:.5 C5:2 | D5 F5 A5:2 | G5:2 -:2""")
        .part('ukulele', -8, 44, 35, 'highpass 280')
        .steps(1, 16, '..*...*. ..*..*.. ..*...*. ..*...*.', 54, .35).steps(17, 32, '..*..*.. ..*...*.', 50, .4)
        .part('glock', -13, 100, 90, 'lowpass 4500')
        .tune(8, '-:2 G5:.5 A5:.5 C6').tune(16, '-:3 C6:.5 D6:.5').tune(24, '-:2 C6:.5 D6:.5 A5').tune(32, '-:2 C6:.5 A5:.5 G5')
        .part('bass', -4, 64, 15, 'lowpass 1800')
        .steps(1, 16, '0...5... 0..0..n.', 74, .8).steps(17, 32, '0..5..0. 0...5.n.', 74, .8)
        .part('brushes', -11, 74, 30, 'highpass 250 lowpass 6500')
        .steps(1, 32, 's.t.s.tt s.t.s.t.', 54, .3))


def contest(tempo, voice, answer, pluck):
    """The room of a design contest: one lullaby, in each room on other instruments. A (16 bars), B (8), A again (8)."""
    return (Song(tempo, 3, .5, """
        F9 F/A Bb9 Bb | Dm7 Dm Gm9 C4 | F/A F Bb6 Gm | Dm Bb9 C9 F
        Bb9 Bb F/A F9 | Gm Gm9 C4 C9
        F9 F/A Bb9 Bb | Dm7 Bb6 C9 F""")
        .part(voice, 0, 58, 90)
        .tune(1, """F4 C5:2 | D5 A5:2 | G5:1.5 F5:.5 D5 | F5:3 | A5 F5:2 | D5 C5:2 | D5:1.5 C5:.5 A4 | G4:3
                  | C5 F5:2 | G5 A5:2 | G5:1.5 F5:.5 D5 | Bb4:3 | A4 D5:2 | F5 D5:2 | C5:2 G4 | F4:3""")
        .tune(25, """F4 C5:2 | D5 A5:2 | G5:1.5 F5:.5 D5 | F5:3 | A5 F5:2 | G5 D5:2 | C5:2 G4 | F4:3""")
        .part(answer, -3, 78, 90)
        .tune(4, '- D5:.5 F5:.5 A5').tune(8, '- D5:.5 F5:.5 G5').tune(12, '- D5:.5 F5:.5 G5').tune(16, '- C5:.5 F5:.5 A5')
        .tune(17, """D5:2 F5 | A5:3 | C5:2 F5 | G5:3 | D5:2 F5 | A5:2 G5 | F5:2 D5 | C5:3""")
        .tune(28, '- D5:.5 F5:.5 A5').tune(32, '- C5:.5 A4:.5 C5')
        .part(pluck, -7, 44, 70, 'highpass 130')
        .steps(1, 16, '.1.2.3 .1.3.2', 56, 2).steps(17, 24, '.12321 .1.2.3', 54, 2).steps(25, 32, '.1.2.3 .1.3.2', 56, 2)
        .part('bass', -5, 64, 15, 'lowpass 1800')
        .steps(1, 32, '0..... 0..... 0..... 0...n.', 70, 2.6))


MUSICS = {
    'BGM_Menu': menu, 'BGM_Game': game,
    'contest_beach': lambda: contest(80, 'marimba', 'kalimba', 'ukulele'),
    'contest_attic': lambda: contest(78, 'vibes', 'celesta', 'guitar'),
    'contest_greenhouse': lambda: contest(79, 'guitar', 'vibes', 'harp'),
}


def level(path, lowest=30):
    """Loudness of a whole piece or part. lowest: 300 Hz measures it as the effects are."""
    run('sox', '-R', path, '-b', 16, path + '.ear.wav', 'gain', -6, 'highpass', lowest,
        *itertools.chain(*[('biquad', *stage) for stage in EAR]))
    x, step = read(path + '.ear.wav'), RATE // 5 * 4
    powers = [sum(map(operator.mul, part, part)) / step / 32768 ** 2
              for part in (x[i:i + step] for i in range(0, len(x) - step, step))]
    for gate in (1e-7, sum(powers) / len(powers) / 10):     # leave out the rests
        powers = [power for power in powers if power > gate] or [1e-7]
    return 10 * math.log10(sum(powers) / len(powers)) + 6 - .7


def make_music(name):
    chance.seed(name)
    song = MUSICS[name]()
    length = round(len(song.chords) * song.beats * song.beat * RATE)
    with tempfile.TemporaryDirectory() as folder:
        mix = []
        for number, (instrument, loud, pan, room, tone, notes) in enumerate(song.parts):
            path = os.path.join(folder, f'{number}.wav')
            perform(instrument, notes, path, pan, room)
            run('sox', '-R', path, path + '.tone.wav', 'gain', -3, *tone.split())
            mix += ['-v', 10 ** ((loud - level(path + '.tone.wav') - 30) / 20), path + '.tone.wav']
        whole, start, rest, loop = (os.path.join(folder, part + '.wav') for part in ('whole', 'start', 'rest', 'loop'))
        run('sox', '-R', '-m', *mix, '-b', 24, whole, 'highpass', 55, 'equalizer', 1500, '.7q', -2)
        run('sox', '-R', whole, start, 'trim', 0, f'{length}s')   # what rings on after the end
        run('sox', '-R', whole, rest, 'trim', f'{length}s')       # sounds over the beginning
        run('sox', '-R', '-m', '-v', 1, start, '-v', 1, rest, '-b', 24, loop)
        run('sox', '-R', loop, '-b', 16, whole, 'gain', MUSIC - level(loop, 300))
        run('oggenc', '-Q', '-q', 5, '-s', 1, '-o', place(name), whole)


def make_effect(name):
    """Layers -> room -> loudness -> silence at the end."""
    kind, layers, room = SOUNDS[name]
    chance.seed(name)
    x = []
    for draw in layers:
        draw(x)
    x = cut(echo(x, room) if room else x, 80, 9000)
    top = max(map(abs, x))
    heard = [i for i, v in enumerate(x) if abs(v) > top * .012]
    x = x[next(i for i in heard if abs(x[i]) > top * .03):heard[-1]]
    x = [v * min(1, i / 60, (len(x) - i) / RATE * 30) for i, v in enumerate(x)]
    peak = 10 ** (PEAK / 20)
    for _ in range(4):                                  # round off the few peaks that are too high
        gain = 10 ** ((kind - loudness(x)) / 20)
        x = [v * gain for v in x]
        x = [v if abs(v) < peak * .7 else math.copysign(peak * (.7 + .3 * math.tanh((abs(v) / peak - .7) / .3)), v)
             for v in x]
    with tempfile.TemporaryDirectory() as folder:
        path = os.path.join(folder, 'effect.wav')
        write(path, x + [0] * int(PAUSE * RATE))
        run('oggenc', '-Q', '-q', 5, '-s', 1, '-o', place(name), path)


def make(name):
    (make_music if name in MUSICS else make_effect)(name)


# ================================================================ Measuring

def check(name):
    """(seconds, loudness, peak, faults) of a finished file."""
    faults, share = [], lambda part: sum(v * v for v in part) / (sum(v * v for v in x) + 1e-9)
    with tempfile.TemporaryDirectory() as folder:
        path = os.path.join(folder, 'sound.wav')
        run('oggdec', '-Q', '-o', path, place(name))
        x = [v / 32768 for v in read(path)]
        loud = level(path, 300) if name in MUSICS else loudness(x)
    top, seconds = max(map(abs, x)), len(x) / RATE / (1 + (name in MUSICS))
    if 20 * math.log10(top) > -1:
        faults.append('peak too high')
    if name in MUSICS:
        for side in (x[::2], x[1::2]):
            ends = side[-441:] + side[:441]             # across the join, against the steps around it
            steps = [abs(b - a) for a, b in zip(ends, ends[1:])]
            if steps[440] > 1.5 * max(steps[:435] + steps[446:]):
                faults.append('the loop clicks')
        wanted, longest = MUSIC, 90
    else:
        wanted = SOUNDS[name][0]
        longest = 1.5 if wanted >= EVENT else 1.1
        if next(i for i, v in enumerate(x) if abs(v) > top / 50) > .005 * RATE:
            faults.append('starts late')
        if max(map(abs, x[-int(.09 * RATE):])) > .002:
            faults.append('no silence at the end')
        if share(cut(cut(x, 8000), 8000)) > .01:
            faults.append('shrill')
    if abs(loud - wanted) > .6:
        faults.append(f'should have {wanted} dB')
    if seconds > longest:
        faults.append('too long')
    return seconds, loud, 20 * math.log10(top), faults


if __name__ == '__main__':
    names = [name for name in sys.argv[1:] if name != '--check'] or [*MUSICS, *SOUNDS]
    with multiprocessing.Pool() as pool:
        if '--check' not in sys.argv:
            pool.map(make, names, chunksize=1)
        for name, (seconds, loud, top, faults) in zip(names, pool.map(check, names, chunksize=1)):
            print(f'{name:24}{seconds:7.2f} s {loud:6.1f} dB, peak {top:5.1f}  {", ".join(faults)}')
