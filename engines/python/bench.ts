import { execFileSync } from "node:child_process";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { gunzipSync } from "node:zlib";
import { distFolder } from "../build/folders.ts";
import {
  type Comparison,
  compareInTurns,
  type Measurement,
  measure,
} from "../shared/bench-comparison.ts";
import { restoreImage } from "./memory-image.ts";
import { createRegexCalls, type PythonModule } from "./regex-calls.ts";
import { type CreateRuntime, startRuntime } from "./runtime.ts";

const ROUNDS = 5;

/** Everyday patterns over about 1 MB of ASCII. */
const CASES = [
  { name: "words", pattern: "\\w+", text: "foo 12 bar 34 " },
  { name: "dates", pattern: "(\\d{4})-(\\d\\d)-(\\d\\d)", text: "on 2024-05-17; " },
  {
    name: "addresses",
    pattern: "([\\w.+-]+)@([\\w-]+\\.)+\\w{2,}",
    text: "write to me.too@home.example.com or you@there.org today, please. ",
  },
  { name: "lines", pattern: "^.*error.*$", text: "12:30 all is well\n12:31 an error came up\n" },
  { name: "alternatives", pattern: "cat|dog|bird", text: "a dog saw the cat, no birds here. " },
].map((it) => ({ ...it, repeat: Math.ceil(1_000_000 / it.text.length), rounds: ROUNDS }));

/** Compares finding all matches and their groups with the machine's own Python. */
export async function bench(): Promise<Comparison[]> {
  const module = await startModule();
  return compareInTurns(
    CASES.map(({ name }) => name),
    { name: "Python", run: () => CASES.map((it) => runModule(module, it)) },
    { name: "a native Python", run: runNative },
  );
}

function runNative(): Measurement[] {
  const program = join(import.meta.dirname, "bench-native.py");
  return JSON.parse(
    execFileSync("python3", [program], { input: JSON.stringify(CASES) }).toString(),
  );
}

async function startModule(): Promise<PythonModule> {
  const products = join(distFolder, "python");
  const readPacked = (name: string) => gunzipSync(readFileSync(join(products, `${name}.packed`)));
  const script = pathToFileURL(join(products, "runtime.mjs")).href;
  const { default: createRuntime }: { default: CreateRuntime } = await import(script);
  const program = await WebAssembly.compile(readPacked("python.wasm"));
  const runtime = await startRuntime(createRuntime, program);
  restoreImage(runtime, readPacked("memory"));
  return createRegexCalls(runtime);
}

function runModule(module: PythonModule, it: (typeof CASES)[number]): Measurement {
  const copy = (text: string): [address: number, length: number] => {
    const bytes = Buffer.from(text);
    const address = module.malloc(bytes.length);
    new Uint8Array(module.memory.buffer).set(bytes, address);
    return [address, bytes.length];
  };
  const handle = module.svlb_regex_compile(...copy(it.pattern), ...copy("gm"));
  const subject = copy(it.text.repeat(it.repeat));
  const cell = module.malloc(4);
  const best = measure(() => {
    module.svlb_regex_match_buf(handle, ...subject, 1, cell);
    const words = new Uint32Array(module.memory.buffer);
    const block = words[cell / 4]!;
    const matches = words[block / 4]!;
    module.free(block);
    return matches;
  }, ROUNDS);
  module.free(subject[0]);
  return best;
}
