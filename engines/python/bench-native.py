"""The native side of the benchmark. Arguments: pattern, text, how often the text is repeated, rounds.

Prints the number of matches and the milliseconds of the quickest round.
"""

import re
import sys
import time

pattern = re.compile(sys.argv[1])
text = sys.argv[2] * int(sys.argv[3])
best = float("inf")
for _ in range(int(sys.argv[4])):
    start = time.perf_counter()
    matches = 0
    for match in pattern.finditer(text):
        match.regs
        matches += 1
    best = min(best, time.perf_counter() - start)
print(matches, 1000 * best)
