"""Measures the machine's own Python: reads the cases, answers matches and best time of each."""

import json
import re
import sys
import time

answers = []
for case in json.load(sys.stdin):
    pattern = re.compile(case["pattern"], re.M)
    text = case["text"] * case["repeat"]
    best = float("inf")
    for _ in range(case["rounds"]):
        start = time.perf_counter()
        matches = 0
        for match in pattern.finditer(text):
            match.regs
            matches += 1
        best = min(best, time.perf_counter() - start)
    answers.append({"matches": matches, "time": 1000 * best})
json.dump(answers, sys.stdout)
