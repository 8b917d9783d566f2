import { spawn } from "node:child_process";

export interface ProgramResult {
  /** Null when the program was stopped, or could not be started. */
  code: number | null;
  output: string;
  errors: string;
}

export interface ProgramOptions {
  input?: string;
  /** How long the program may take, in milliseconds. */
  limit?: number;
  signal?: AbortSignal;
  /** Where it runs; where this program does unless given. */
  folder?: string;
}

/** Runs a program of the operating system to its end. Arguments never pass through a shell. */
export function runProgram(
  program: string,
  parameters: readonly string[],
  { input = "", limit, signal, folder }: ProgramOptions = {},
): Promise<ProgramResult> {
  return new Promise((resolve) => {
    const child = spawn(program, parameters, { timeout: limit, signal, cwd: folder });
    const result: ProgramResult = { code: null, output: "", errors: "" };
    child.stdout.setEncoding("utf8").on("data", (text) => {
      result.output += text;
    });
    child.stderr.setEncoding("utf8").on("data", (text) => {
      result.errors += text;
    });
    // A program that reads nothing may close its input early.
    child.stdin.on("error", () => {});
    child.stdin.end(input);
    child.on("error", (error) => resolve({ ...result, errors: error.message }));
    child.on("close", (code) => resolve({ ...result, code }));
  });
}
