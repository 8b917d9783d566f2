import { EngineError } from "@sievelab/worker-client";
import { EngineErrorCode } from "../engine-errors.ts";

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
  rregex_capturesLength(regex: number): number;
  rregex_captures(regex: number, ...text: Text): Answer;
  rregex_capturesAll(regex: number, ...text: Text): Answer;
  rregex_isMatch(regex: number, ...text: Text): number;
  rregex_replace(regex: number, ...textAndTemplate: [...Text, ...Text]): Text;
  rregex_replaceAll(regex: number, ...textAndTemplate: [...Text, ...Text]): Text;
  __wbg_rregex_free(regex: number, flag: number): void;
}

/** `collector.c` tells what each function is for. */
interface CollectorExports {
  memory: WebAssembly.Memory;
  _initialize(): void;
  expect_groups(count: number): number;
  expect_name(group: number): void;
  expect_matches(isGlobal: number): void;
  get_spans(): number;
  count_spans(): number;
  make_number(): unknown;
  make_text(): unknown;
  make_object(): unknown;
  make_list(): unknown;
  add_to_list(): unknown;
  set_property(): unknown;
  set_name(): unknown;
}

/** The two modules that the engine's build made. */
export interface RustPrograms {
  crate: WebAssembly.Module;
  collector: WebAssembly.Module;
}

export type RustModule = ReturnType<typeof createRustModule>;

export const INDISTINCT_GROUPS = "The groups of this pattern cannot be told apart.";

const encoder = new TextEncoder();
const decoder = new TextDecoder("utf-8", { ignoreBOM: true });

/** The `regex` crate. A pattern is an address until it is freed. */
export function createRustModule(programs: RustPrograms) {
  const collector = new WebAssembly.Instance(programs.collector)
    .exports as unknown as CollectorExports;
  collector._initialize();

  /** How the module makes JavaScript values, under the names of this very version of it. */
  const imports: Record<string, (...args: never[]) => unknown> = {
    __wbindgen_init_externref_table() {
      const table = crate.__wbindgen_export_2;
      const first = table.grow(4);
      table.set(0, undefined);
      for (const [index, value] of [undefined, null, true, false].entries()) {
        table.set(first + index, value);
      }
    },
    __wbindgen_error_new: (...message: Text) => new EngineError(readText(...message)),
    __wbindgen_throw(...message: Text) {
      throw new Error(readText(...message));
    },
    __wbindgen_number_new: collector.make_number,
    __wbindgen_string_new: collector.make_text,
    __wbg_new_405e22f390576ce2: collector.make_object,
    __wbg_set_3f1d0b984ed272ed: collector.set_property,
    __wbg_set_bb8cecf6a62b9f46: collector.set_name,
    __wbg_new_78feb108b6472713: collector.make_list,
    __wbg_push_737cfc8c1432c2c6: collector.add_to_list,
  };
  for (const { name } of WebAssembly.Module.imports(programs.crate)) {
    imports[name] ??= () => {
      throw new Error(`The Rust engine asks for ${name}`);
    };
  }
  const instance = new WebAssembly.Instance(programs.crate, { wbg: imports });
  const crate = instance.exports as unknown as CrateExports;
  crate.__wbindgen_start();

  function readText(address: number, length: number): string {
    return decoder.decode(new Uint8Array(crate.memory.buffer, address >>> 0, length));
  }

  const copyText = (text: string) => copyBytes(encoder.encode(text));

  function copyBytes(bytes: Uint8Array): Text {
    const address = crate.__wbindgen_malloc(bytes.length, 1) >>> 0;
    new Uint8Array(crate.memory.buffer).set(bytes, address);
    return [address, bytes.length];
  }

  /** Lets go of the answer's value and throws its error, if there is one. */
  function finish([value, error, hasFailed]: Answer): void {
    const place = hasFailed ? error : value;
    const thrown = crate.__wbindgen_export_2.get(place);
    crate.__externref_table_dealloc(place);
    if (hasFailed) throw thrown;
  }

  /** Searches while the collector takes down the groups of all matches; answers how many it has. */
  function collect(regex: number, text: Uint8Array, isGlobal: boolean): number {
    const find = isGlobal ? crate.rregex_capturesAll : crate.rregex_captures;
    collector.expect_matches(isGlobal ? 1 : 0);
    finish(find(regex, ...copyBytes(text)));
    const count = collector.count_spans();
    if (count === -1) throw new EngineError(EngineErrorCode.MATCH_RESULT_MEMORY_ERROR);
    if (count < 0) throw new EngineError(INDISTINCT_GROUPS);
    return count;
  }

  /** Prepares the collector for a pattern in which only these groups have names. */
  function expectGroups(count: number, named: readonly number[]): void {
    if (!collector.expect_groups(count)) throw new EngineError("Out of memory");
    for (const group of named) collector.expect_name(group);
  }

  return {
    getMemorySize: () => crate.memory.buffer.byteLength + collector.memory.buffer.byteLength,

    /** Throws the crate's own message for a pattern that it refuses. */
    compile(pattern: string): number {
      const answer = crate.rregex_new(...copyText(pattern));
      if (answer[2]) finish(answer);
      return answer[0];
    },

    free: (regex: number) => crate.__wbg_rregex_free(regex, 0),

    /** With the whole match. */
    countGroups: (regex: number) => crate.rregex_capturesLength(regex),

    /** Start and end of every group of every match, in a pattern that `nameOptionalGroups` made. */
    findCaptures(
      regex: number,
      text: string,
      groups: { isGlobal: boolean; groupCount: number; optionalGroups: readonly number[] },
    ): Int32Array<ArrayBuffer> {
      expectGroups(groups.groupCount, groups.optionalGroups);
      const bytes = encoder.encode(text);
      const length = 8 * collect(regex, bytes, groups.isGlobal);
      const start = collector.get_spans() >>> 0;
      const positions = new Int32Array(collector.memory.buffer.slice(start, start + length));
      // Both counts agree in ASCII, and in nothing else.
      if (bytes.length !== text.length) countInUtf16(positions, bytes);
      return positions;
    },

    /** Answers at most 1 without `isGlobal`. */
    countMatches(regex: number, text: string, isGlobal: boolean): number {
      if (!isGlobal) return crate.rregex_isMatch(regex, ...copyText(text));
      // Of each match the whole alone.
      expectGroups(1, []);
      return collect(regex, encoder.encode(text), isGlobal);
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

/** Turns positions in a UTF-8 text into those in UTF-16; those below 0 stay. */
function countInUtf16(positions: Int32Array, text: Uint8Array): void {
  const units = new Uint32Array(text.length + 1);
  let unit = 0;
  for (let index = 0; index < text.length; index++) {
    units[index] = unit;
    const byte = text[index]!;
    const isFirst = (byte & 0xc0) !== 0x80;
    if (isFirst) unit += byte >= 0xf0 ? 2 : 1;
  }
  units[text.length] = unit;
  for (let index = 0; index < positions.length; index++) {
    const position = positions[index]!;
    if (position >= 0) positions[index] = units[position]!;
  }
}
