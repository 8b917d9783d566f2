"""Writes down which patterns of a list PCRE 8 refuses, and why: the pattern, a tab, the message.

    cat ../patterns/pcre2.txt ../patterns/pcre.txt | python3 pcre-recorder.py > pcre.txt

Needs Debian's package libpcre16-3.
"""

import ctypes
import sys

library = ctypes.CDLL("libpcre16.so.3")
library.pcre16_compile.restype = ctypes.c_void_p
message = ctypes.c_char_p()
offset = ctypes.c_int()

for line in sys.stdin.read().splitlines():
    if line == "" or line.startswith("//"):
        continue
    pattern = line.encode("utf-16-le") + b"\0\0"
    if not library.pcre16_compile(pattern, 0, ctypes.byref(message), ctypes.byref(offset), None):
        print(line, message.value.decode(), sep="\t")
