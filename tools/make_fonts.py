#!/usr/bin/python3
"""Cuts the program's four fonts out of Debian's Noto fonts: tools/make_fonts.py FOLDER

latin.woff2    Latin, Greek, Cyrillic and ordinary punctuation
thai.woff2     Thai
symbols.woff2  one-coloured signs, merged from several fonts
emoji.ttf      signs with colours of their own

A text is shown with the first of them that has its signs. So whatever Unicode shows in colour by default is left out
of the symbols, and the emoji font may hold the others too, for those who ask for the coloured form.
The same input gives the same bytes.
"""

import os
import sys

from fontTools.fontBuilder import FontBuilder
from fontTools.pens.cu2quPen import Cu2QuPen
from fontTools.pens.recordingPen import DecomposingRecordingPen
from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.subset import Options, Subsetter
from fontTools.ttLib import TTFont

MADE = 3786912000  # always the same date, in seconds since 1904
NOTO = "/usr/share/fonts/truetype/noto/"
CJK = "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc"
EMOJI_DATA = "/usr/share/unicode/emoji/emoji-data.txt"

# Without U+2139, the sign for information, which here is nothing but an "i".
LATIN = [(0x20, 0x7E), (0xA0, 0x24F), (0x250, 0x2FF), (0x300, 0x36F), (0x370, 0x3FF), (0x400, 0x52F), (0x1E00, 0x1EFF),
         (0x2000, 0x206F), (0x2070, 0x209F), (0x20A0, 0x20CF), (0x2100, 0x2138), (0x213A, 0x214F)]
THAI = [(0x0E01, 0x0E5B), (0x200B, 0x200D), (0x25CC, 0x25CC)]

# Arrows, mathematics, technical signs, circled numbers, boxes and blocks, shapes, dingbats; then what players build
# faces from: East Asian punctuation, kana and full-width letters.
SYMBOLS = [(0x2010, 0x205E), (0x2150, 0x23FF), (0x2460, 0x27FF), (0x2900, 0x297F), (0x2B00, 0x2BFF), (0x3000, 0x301F),
           (0x3041, 0x30FF), (0x3200, 0x32FF), (0xFF01, 0xFF5E), (0xFF61, 0xFF9F), (0xFFE0, 0xFFE6), (0xFFFD, 0xFFFD),
           (0x1F100, 0x1F1E5), (0x1F300, 0x1F5FF), (0x1F680, 0x1F6FF)]

EMOJI = """
😀😃😄😁😆😅🤣😂🙂🙃😉😊😇🥰😍🤩😘☺😚🥲😋😛😜🤪😝🤑🤗🤭🤔🤐🤨😐😑😶😏😒🙄😬😌😔😪🤤😴😷🤢🤮
🥵😵🤯🤠🥳😎😕😟🙁☹😮😯😲😳🥺😨😰😥😢😭😱😖😣😞😓😩😫😤😡😠🤬😈👿💀☠💩🤡👻👽👾🤖
😺😸😹😻😿🙈🙉🙊
💌💘💝💖💗💓💞💕💟❣💔❤🧡💛💚💙💜🤎🖤🤍💋💯💢💥💫💦💨💬🗨💭💤
👋🤚🖐✋👌🤏✌🤞🤟🤘🤙👈👉👆👇☝👍👎✊👊🤛🤜👏🙌👐🤲🤝🙏✍💪👀👁👄👥👶👦👧👨👩🙆🙋🙇🤦🤷💃🏃
🐶🐺🐱🦁🐯🐴🐮🐷🐭🐰🐻🐼🐔🐣🐧🕊🐸🐢🐍🐉🐳🐬🐟🐝🕷🐾🐘
🌸🌹🌻🌲🌴🌿🍀🍄
🍇🍉🍊🍋🍌🍍🍎🍒🍓🍅🌶🍞🧀🍖🍗🍔🍟🍕🍳🥫🍚🍜🍣🍤🦐🍦🍩🎂🍰🍫🍬☕🍵🍺🥤
🏠🏦🏥🏪🏫🏯🏰🧭🚌🚏🚕🚗🏍🚀🚢✈⚓🚩🚧🚨
☀🌙🌝🌞🌈☁⛅🌧☔❄⛄🔥💧🌊⚡⭐🌟✨
🎃🎄🎆🎇🎈🎉🎊🎀🎁🎖🏆🏅🥇🥈🥉⚽🏀🎯🎱🎮🎲♠♥♦♣🃏🎨🎽🏁🏳🏴
👑👕👗💍💎👟🎩📿🔊📢🔔🎵🎶🎤🎧📱☎🔋💻🖥💿📷📺🔍🔎💡📖📘📜🏷💰🪙💵💸💳✉📧📦📬✏📝📅📌📍✂🗄🗑
🔒🔓🔑🗝🔨⚒🛠🗡⚔💣🏹🛡🔧⚙🔗⛓🧰🧲🧪💉💊🚪🛏🧴🪣🧼🧽🛒🚬
⚠⛔🚫🔞⬆➡⬇⬅↗↩🔄🔝▶◀⏩⏪⏸⏹➕➖➗✖♾‼⁉❓❔❕❗⭕✅☑✔❌❎ℹ🆕🆗🆘🆙🆓🔴🟠🟡🟢🔵🟣⚫⚪🔺🔻
🕘⏰⏱⏳⌛
"""

# Signs that are written with several others. Their parts need not be in the list above.
EMOJI_SEQUENCES = ["❤\u200d🔥", "🤦\u200d♂", "🤦\u200d♀", "🤷\u200d♂", "🤷\u200d♀",
                   "🇹🇭", "🇱🇦", "🇰🇭", "🇲🇲", "🇲🇾", "🇸🇬", "🇻🇳", "🇯🇵", "🇰🇷", "🇨🇳", "🇺🇸", "🇬🇧"]
EMOJI_SEQUENCES += [sign + "\u20e3" for sign in "#*0123456789"]


def code_points(ranges):
    return [code for first, last in ranges for code in range(first, last + 1)]


def coloured_by_default():
    codes = set()
    for line in open(EMOJI_DATA, encoding="utf-8"):
        fields = line.split("#")[0].split(";")
        if len(fields) == 2 and fields[1].strip() == "Emoji_Presentation":
            first, _, last = fields[0].strip().partition("..")
            codes.update(range(int(first, 16), int(last or first, 16) + 1))
    return codes


def subset(font, codes, glyphs=(), **settings):
    options = Options()
    options.hinting = False
    options.notdef_outline = True
    options.name_IDs = [0, 1, 2, 13, 14]
    # No joined letters: the caret has to fit between any two.
    options.layout_features = ["ccmp", "locl", "mark", "mkmk", "kern"]
    for name, value in settings.items():
        setattr(options, name, value)
    subsetter = Subsetter(options)
    subsetter.populate(unicodes=codes, glyphs=glyphs)
    subsetter.subset(font)


def save(font, folder, name):
    font.recalcTimestamp = False
    font["head"].created = font["head"].modified = MADE
    font.flavor = "woff2" if name.endswith(".woff2") else None
    path = os.path.join(folder, name)
    font.save(path + ".new")
    os.replace(path + ".new", path)


def letters(source, ranges):
    font = TTFont(NOTO + source)
    subset(font, code_points(ranges))
    return font


def symbols(wanted):
    """The wanted signs, each from the first font that has it."""
    sources = [TTFont(NOTO + "NotoSansSymbols2-Regular.ttf"), TTFont(NOTO + "NotoSansSymbols-Regular.ttf"),
               TTFont(NOTO + "NotoSansMath-Regular.ttf"), TTFont(CJK, fontNumber=0)]
    glyphs = {".notdef": TTGlyphPen(None).glyph()}
    widths = {".notdef": (500, 0)}
    names = {}
    for source in sources:
        outlines = source.getGlyphSet()
        scale = 1000 / source["head"].unitsPerEm
        assert scale == 1
        for code, glyph in source.getBestCmap().items():
            if code not in wanted or code in names:
                continue
            drawing = DecomposingRecordingPen(outlines)
            outlines[glyph].draw(drawing)
            pen = TTGlyphPen(None)
            cubic = "CFF " in source
            drawing.replay(Cu2QuPen(pen, max_err=1, reverse_direction=True) if cubic else pen)
            name = "u%04X" % code
            names[code] = name
            glyphs[name] = pen.glyph()
            widths[name] = (source["hmtx"][glyph][0], 0)
    builder = FontBuilder(1000, isTTF=True)
    builder.setupGlyphOrder(list(glyphs))
    builder.setupCharacterMap(names)
    builder.setupGlyf(glyphs)
    builder.setupHorizontalMetrics({name: (wide, glyphs[name].xMin if glyphs[name].numberOfContours else 0)
                                    for name, (wide, _) in widths.items()})
    builder.setupHorizontalHeader(ascent=1069, descent=-293)
    builder.setupNameTable({"familyName": "Symbols", "styleName": "Regular",
                            "licenseDescription": "SIL Open Font License 1.1",
                            "copyright": "Google LLC and Adobe; cut and merged from the Noto fonts"})
    builder.setupOS2()
    builder.setupPost(keepGlyphNames=False)
    return builder.font


def joined_glyph(font, sequence):
    """The name of the glyph that stands for several signs."""
    parts = [font.getBestCmap()[ord(sign)] for sign in sequence]
    for lookup in font["GSUB"].table.LookupList.Lookup:
        for table in lookup.SubTable:
            for ligature in getattr(table, "ligatures", {}).get(parts[0], []):
                if ligature.Component == parts[1:]:
                    return ligature.LigGlyph
    sys.exit("make_fonts: the emoji font has no " + sequence)


def emoji(signs):
    font = TTFont(NOTO + "NotoColorEmoji.ttf")
    parts = {ord(sign) for sequence in EMOJI_SEQUENCES for sign in sequence}
    joined = [joined_glyph(font, sequence) for sequence in EMOJI_SEQUENCES]
    subset(font, signs | parts, joined, layout_closure=False)
    return font


def main():
    if len(sys.argv) != 2:
        sys.exit(__doc__)
    folder = sys.argv[1]
    os.makedirs(folder, exist_ok=True)
    signs = {ord(sign) for sign in EMOJI if not sign.isspace()}
    save(letters("NotoSans-Regular.ttf", LATIN), folder, "latin.woff2")
    save(letters("NotoSansThai-Regular.ttf", THAI), folder, "thai.woff2")
    save(symbols(set(code_points(SYMBOLS)) - (coloured_by_default() & signs)), folder, "symbols.woff2")
    save(emoji(signs), folder, "emoji.ttf")


if __name__ == "__main__":
    main()
