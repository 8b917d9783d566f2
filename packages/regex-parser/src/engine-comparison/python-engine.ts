import { loadPyodide } from "pyodide";

/** The numbers of the flags by which a pattern can be judged otherwise. */
const flagNumbers: Record<string, number> = { "": 0, x: 64, a: 256 };

const program = `
import re, warnings
warnings.simplefilter("ignore")

def find_error(pattern, flags):
    try:
        re.compile(pattern, flags)
    except Exception as error:
        return f"{type(error).__name__}: {error}"

[find_error, re.sub]
`;

type Functions = [
  findError: (pattern: string, flags: number) => string | undefined,
  substitute: (pattern: string, replacement: string, text: string) => string,
];

export async function loadPythonEngine() {
  const python = await loadPyodide();
  const [findError, substitute]: Functions = python.runPython(program).toJs();
  return {
    /** Gives Python's message for a pattern that it refuses. */
    findError: (pattern: string, flags: string) => findError(pattern, flagNumbers[flags] ?? 0),
    /** Raises an error for a replacement that Python refuses. */
    substitute,
  };
}
