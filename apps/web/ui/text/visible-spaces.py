"""Makes visible-spaces.woff2, the font whose only sign is a dot for the space.

A single space is hardly there; neighbours are strong. An element can ask for the strong one with the
feature "ss01", as for a space at the end of a line.

Run it here after a change: `pip install fonttools brotli`, then `python3 visible-spaces.py`.
"""

from math import cos, pi, sin

from fontTools.fontBuilder import FontBuilder
from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.ttLib.tables.otTables import PaintFormat

# The browser takes the height of the rows and the width of a "0" from the font that has the space,
# so all measures are those of Source Code Pro, in thousandths of the font size.
ASCENT, DESCENT, WIDTH, X_HEIGHT = 984, 273, 600, 478
UNDERLINE = {"underlinePosition": -50, "underlineThickness": 50}

RADIUS = 88
CENTRE = (WIDTH / 2, 292)
# Of the text's own colour.
FAINT, STRONG = 0.18, 0.6

ARCS = 8
FOREGROUND = 0xFFFF


def point(radius, eighths):
    angle = -2 * pi * eighths / ARCS
    return (CENTRE[0] + radius * cos(angle), CENTRE[1] + radius * sin(angle))


def draw_dot():
    pen = TTGlyphPen(None)
    pen.moveTo(point(RADIUS, 0))
    for arc in range(ARCS):
        pen.qCurveTo(point(RADIUS / cos(pi / ARCS), arc + 0.5), point(RADIUS, arc + 1))
    pen.closePath()
    return pen.glyph()


def draw_box():
    pen = TTGlyphPen(None)
    for inset in (0, 50):
        left, right, bottom, top = 75 + inset, WIDTH - 75 - inset, inset, 660 - inset
        corners = [(left, bottom), (left, top), (right, top), (right, bottom)]
        # The inner edge runs the other way, and so leaves a hole.
        first, *others = corners if inset == 0 else corners[::-1]
        pen.moveTo(first)
        for corner in others:
            pen.lineTo(corner)
        pen.closePath()
    return pen.glyph()


empty = TTGlyphPen(None).glyph()
# The browser paints a coloured sign only within the outline that it has without its colours.
glyphs = {
    # The browser takes it from here for every letter that no font has.
    ".notdef": draw_box(),
    "space": draw_dot(),
    "space.strong": draw_dot(),
    "zero": empty,
    "dot": draw_dot(),
}

font = FontBuilder(1000, isTTF=True)
font.setupGlyphOrder(list(glyphs))
font.setupCharacterMap({ord(" "): "space", ord("0"): "zero"})
font.setupGlyf(glyphs)
font.setupHorizontalMetrics(
    {name: (WIDTH, getattr(glyph, "xMin", 0)) for name, glyph in glyphs.items()}
)
font.setupHorizontalHeader(ascent=ASCENT, descent=-DESCENT)
font.setupNameTable({"familyName": "Visible Spaces", "styleName": "Regular"})
font.setupOS2(
    version=4,
    sTypoAscender=ASCENT,
    sTypoDescender=-DESCENT,
    sTypoLineGap=0,
    usWinAscent=ASCENT,
    usWinDescent=DESCENT,
    sxHeight=X_HEIGHT,
)
font.setupPost(**UNDERLINE)


def paint_dot(opacity):
    solid = {"Format": PaintFormat.PaintSolid, "PaletteIndex": FOREGROUND, "Alpha": opacity}
    return {"Format": PaintFormat.PaintGlyph, "Glyph": "dot", "Paint": solid}


font.setupCOLR({"space": paint_dot(FAINT), "space.strong": paint_dot(STRONG)}, version=1)
font.setupCPAL([[(0, 0, 0, 1)]])
# "ccmp" holds also where ligatures are switched off.
font.addOpenTypeFeatures("""
    feature ccmp {
        sub space' space by space.strong;
        sub space.strong space' by space.strong;
    } ccmp;
    feature ss01 { sub space by space.strong; } ss01;
""")
font.font.flavor = "woff2"
font.save("visible-spaces.woff2")
