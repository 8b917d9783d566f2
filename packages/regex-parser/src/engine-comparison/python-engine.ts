import { loadPyodide } from "pyodide";

/** The numbers of the flags by which a pattern can be judged otherwise. */
const flagNumbers: Record<string, number> = { "": 0, x: 64, a: 256 };

const program = `
import re, warnings
warnings.simplefilter("ignore")

def find_error(call):
    try:
        call()
    except (re.error, OverflowError, ValueError, IndexError) as error:
        return f"{type(error).__name__}: {error}"
    return None

def find_pattern_error(pattern, flags):
    return find_error(lambda: re.compile(pattern, flags))

def find_replacement_error(pattern, replacement):
    return find_error(lambda: re.sub(pattern, replacement, ""))

[find_pattern_error, find_replacement_error]
`;

type FindError = (pattern: string, other: number | string) => string | undefined;

/** Loads Python; each function gives its message for a text that it refuses. */
export async function loadPythonEngine() {
  const python = await loadPyodide();
  const [findPatternError, findReplacementError]: [FindError, FindError] = python
    .runPython(program)
    .toJs();
  return {
    findPatternError: (pattern: string, flags: string) =>
      findPatternError(pattern, flagNumbers[flags] ?? 0),
    /** The replacement is judged with the groups of a pattern that matches the empty text. */
    findReplacementError: (pattern: string, replacement: string) =>
      findReplacementError(pattern, replacement),
  };
}
