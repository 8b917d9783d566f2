"""What the calls of the engine run in Python."""

import re
import struct
import unicodedata  # noqa: F401 (named characters in patterns need it, and later no import works)
import warnings

FLAGS = {"g": 0, "i": re.I, "m": re.M, "s": re.S, "x": re.X, "u": re.U, "a": re.A}

warnings.simplefilter("ignore")

find_matches = re.Pattern.finditer


def compile_pattern(pattern, letters):
    re.purge()  # Otherwise the module keeps hundreds of patterns.
    flags = 0
    for letter in letters:
        flags |= FLAGS[letter]
    return re.compile(pattern, flags)


def count_groups(pattern):
    return pattern.groups


def pack_group_names(pattern):
    names = [None] * (pattern.groups + 1)
    for name, number in pattern.groupindex.items():
        names[number] = name.encode()
    lengths = [0xFFFFFFFF if name is None else len(name) for name in names]
    return struct.pack(f"<I{len(names)}I", len(names), *lengths) + b"".join(filter(None, names))


def replace(pattern, text, replacement, limit):
    try:
        result, replacements = pattern.subn(replacement, text, limit)
    except OverflowError as error:  # The result is longer than any text can be.
        raise MemoryError from error
    return struct.pack("<I", replacements) + result.encode()
