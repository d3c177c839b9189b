"""Draws pictures from flat shapes, for the other tools here. It needs python3-pil."""
import math
from pathlib import Path

try:
    from PIL import Image, ImageDraw, ImageOps
except ImportError:
    raise SystemExit('This needs a package: sudo apt-get install python3-pil')

TEXTURES = Path(__file__).parent.parent / "content/Resources/Textures"
FINE = 2  # times as large as the file, for smooth edges


def mix(a, b, share):
    return tuple(p + (q - p) * share for p, q in zip(a, b))


def tone(text):
    return tuple(int(text[i:i + 2], 16) for i in range(1, len(text), 2))


class Painting:
    """Points are pixels of the file, with y from the top. A colour is "#rrggbb" or "#rrggbbaa", or its numbers."""

    def __init__(self, width, height, ground=(0, 0, 0, 0)):
        self.width, self.height = width, height
        self.image = Image.new("RGBA", (width * FINE, height * FINE), ground)

    def draw(self, colour, corners, trace):
        """Draws within two corners; trace(pen, opacity, x, y) does it on a mask whose origin lies at x and y."""
        red, green, blue, *opacity = (round(part) for part in (tone(colour) if isinstance(colour, str) else colour))
        x0, y0, x1, y1 = (math.floor(part * FINE) for part in corners)
        mask = Image.new("L", (x1 - x0 + 2, y1 - y0 + 2))
        trace(ImageDraw.Draw(mask), *(opacity or [255]), x0, y0)
        self.image.paste((red, green, blue, 255), (x0, y0), mask)

    def polygon(self, colour, *points):
        across, down = zip(*points)
        self.draw(colour, (min(across), min(down), max(across), max(down)), lambda pen, opacity, x0, y0: pen.polygon(
            [(x * FINE - x0, y * FINE - y0) for x, y in points], opacity))

    def box(self, colour, x, y, width, height, round_by=0):
        self.draw(colour, (x, y, x + width, y + height), lambda pen, opacity, x0, y0: pen.rounded_rectangle(
            [x * FINE - x0, y * FINE - y0, (x + width) * FINE - x0 - 1, (y + height) * FINE - y0 - 1],
            round_by * FINE, opacity))

    def disc(self, colour, x, y, rx, ry=None):
        ry = ry or rx
        self.draw(colour, (x - rx, y - ry, x + rx, y + ry), lambda pen, opacity, x0, y0: pen.ellipse(
            [(x - rx) * FINE - x0, (y - ry) * FINE - y0, (x + rx) * FINE - x0, (y + ry) * FINE - y0], opacity))

    def fade(self, top, low, y0, y1, bands=24):
        """Flat bands instead of a smooth run: they look drawn, and make small files."""
        top, low = tone(top), tone(low)
        for i in range(bands):
            y = y0 + (y1 - y0) * i / bands
            self.box(mix(top, low, i / (bands - 1)), 0, y, self.width, (y1 - y0) / bands + 1)

    def picture(self):
        return self.image.convert("RGB").reduce(FINE)

    def save(self, name, size=None):
        path = TEXTURES / name
        path.parent.mkdir(parents=True, exist_ok=True)
        image = self.image.resize(size or (self.width, self.height), Image.LANCZOS)
        if image.getextrema()[3] == (255, 255):
            image = image.convert("RGB").quantize(256, dither=Image.Dither.NONE)
        image.save(path, optimize=True)


def cloud(paint, x, y, size, colour):
    for dx, dy, r in ((0, 0, 30), (34, -12, 36), (72, -2, 28), (104, 6, 18), (-28, 8, 20)):
        paint.disc(colour, x + dx * size, y + dy * size, r * size, r * size * 0.8)
    paint.box(colour, x - 40 * size, y + 6 * size, 156 * size, 18 * size, 9 * size)
