import { EngineError } from "@sievelab/worker-client";
import { createOneEntryCache } from "../shared/one-entry-cache.ts";
import type { Renewal } from "../shared/renewed-engine.ts";
import { countInUtf16 } from "./count-in-utf16.ts";
import { createMatchTable } from "./match-table.ts";

type Text = [address: number, length: number];

/** A value and an error, both as places in the table of JavaScript values. */
type Answer = [value: number, error: number, hasFailed: number];

/** What is used of the crate's module, which frees the texts that it is given. */
interface CrateExports {
  memory: WebAssembly.Memory;
  __wbindgen_start(): void;
  __wbindgen_malloc(bytes: number, alignment: number): number;
  __wbindgen_free(address: number, bytes: number, alignment: number): void;
  /** The JavaScript values that the module holds. */
  __wbindgen_export_2: WebAssembly.Table;
  __externref_table_dealloc(place: number): void;
  /** Answers the pattern's address instead of a value. */
  rregex_new(...pattern: Text): Answer;
  /** A list of places in the table. */
  rregex_captureNames(regex: number): [address: number, length: number];
  rregex_captures(regex: number, ...text: Text): Answer;
  rregex_capturesAll(regex: number, ...text: Text): Answer;
  rregex_replace(regex: number, ...textAndTemplate: [...Text, ...Text]): Text;
  rregex_replaceAll(regex: number, ...textAndTemplate: [...Text, ...Text]): Text;
  __wbg_rregex_free(regex: number, flag: number): void;
}

export type RustModule = ReturnType<typeof createRustModule>;

export const rustRenewal: Renewal = {
  // The module does not get back all that a freed pattern took: half a megabyte is lost with a `\w`.
  mostKeptBytes: 64 * 1024 * 1024,
  // It breaks off only where it gets no memory; the host says so when a text is too long for it.
  explain: (error) =>
    error instanceof WebAssembly.RuntimeError || error instanceof RangeError
      ? "Out of memory"
      : undefined,
};

const encoder = new TextEncoder();
const decoder = new TextDecoder("utf-8", { ignoreBOM: true });

/** The `regex` crate. A pattern is an address until it is freed. */
export function createRustModule(program: WebAssembly.Module) {
  const matches = createMatchTable();

  /** What the module calls, under the names of this very version of it. */
  const imports: Record<string, (...args: never[]) => unknown> = {
    __wbindgen_init_externref_table() {
      const table = crate.__wbindgen_export_2;
      const first = table.grow(4);
      table.set(0, undefined);
      for (const [index, value] of [undefined, null, true, false].entries()) {
        table.set(first + index, value);
      }
    },
    __wbindgen_error_new(...message: Text) {
      const text = readText(...message);
      const isTooLarge = text.startsWith("Compiled regex exceeds size limit");
      return new EngineError(isTooLarge ? "regular expression is too large" : text);
    },
    __wbindgen_throw(...message: Text) {
      throw new Error(readText(...message));
    },
    __wbindgen_string_new: readText,
    // As the engine's build has changed it.
    __wbindgen_string_get: (match: number) => matches.add(crate.memory, match),
    // A list of matches, each of which is undefined.
    __wbg_new_78feb108b6472713() {},
    __wbg_push_737cfc8c1432c2c6: () => 0,
  };
  for (const { name } of WebAssembly.Module.imports(program)) {
    imports[name] ??= () => {
      throw new Error(`The Rust engine asks for ${name}`);
    };
  }
  const instance = new WebAssembly.Instance(program, { wbg: imports });
  const crate = instance.exports as unknown as CrateExports;
  crate.__wbindgen_start();

  function readText(address: number, length: number): string {
    return decoder.decode(new Uint8Array(crate.memory.buffer, address >>> 0, length));
  }

  /** The test string stays the same while its pattern is written. */
  const encodeSubject = createOneEntryCache(
    (text: string) => encoder.encode(text),
    () => {},
  );

  const copyText = (text: string) => copyBytes(encoder.encode(text));

  function copyBytes(bytes: Uint8Array): Text {
    const address = crate.__wbindgen_malloc(bytes.length, 1) >>> 0;
    new Uint8Array(crate.memory.buffer).set(bytes, address);
    return [address, bytes.length];
  }

  /** Takes a value out of the module's table. */
  function takeValue(place: number): unknown {
    const value = crate.__wbindgen_export_2.get(place);
    crate.__externref_table_dealloc(place);
    return value;
  }

  /** Searches the text, which fills the table of matches. */
  function search(regex: number, text: Uint8Array, isGlobal: boolean): void {
    matches.clear();
    const find = isGlobal ? crate.rregex_capturesAll : crate.rregex_captures;
    const [value, error, hasFailed] = find(regex, ...copyBytes(text));
    if (hasFailed) throw takeValue(error);
    takeValue(value);
  }

  return {
    memory: crate.memory,

    /** Throws the crate's own message for a pattern that it refuses. */
    compile(pattern: string): number {
      const [regex, error, hasFailed] = crate.rregex_new(...copyText(pattern));
      if (hasFailed) throw takeValue(error);
      return regex;
    },

    free: (regex: number) => crate.__wbg_rregex_free(regex, 0),

    /** By group number, with 0 for the whole match. */
    readGroupNames(regex: number): (string | null)[] {
      const [address, length] = crate.rregex_captureNames(regex);
      const places = new Uint32Array(crate.memory.buffer, address >>> 0, length).slice();
      crate.__wbindgen_free(address, 4 * length, 4);
      return Array.from(places, (place) => (takeValue(place) as string | undefined) ?? null);
    },

    /** Start and end of every group of every match, in UTF-16 code units; -1 for a group that took no part. */
    findCaptures(regex: number, text: string, isGlobal: boolean): Int32Array<ArrayBuffer> {
      const bytes = encodeSubject(text);
      search(regex, bytes, isGlobal);
      const positions = matches.read();
      // Both counts agree in ASCII, and in nothing else.
      if (bytes.length !== text.length) countInUtf16(positions, bytes);
      return positions;
    },

    countMatches(regex: number, text: string, isGlobal: boolean): number {
      search(regex, encodeSubject(text), isGlobal);
      return matches.count();
    },

    /** Replaces the first match or all of them by a template ($1, $name, …). */
    replace(regex: number, text: string, template: string, isGlobal: boolean): string {
      const replace = isGlobal ? crate.rregex_replaceAll : crate.rregex_replace;
      const [address, length] = replace(regex, ...copyText(text), ...copyText(template));
      const result = readText(address, length);
      if (length > 0) crate.__wbindgen_free(address, length, 1);
      return result;
    },
  };
}
