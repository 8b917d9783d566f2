import { EngineError } from "@sievelab/worker-client";
import { CaptureCollector, type ReportedGroups } from "./capture-collector.ts";

type Text = [address: number, length: number];

/** A value and an error, both as places in the table of JavaScript values. */
type Answer = [value: number, error: number, hasFailed: number];

/** What is used of the module, which frees the texts that it is given. */
interface Exports {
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

export type RustModule = ReturnType<typeof createRustModule>;

const encoder = new TextEncoder();
const decoder = new TextDecoder("utf-8", { ignoreBOM: true });

/** The `regex` crate. A pattern is an address until it is freed. */
export function createRustModule(program: WebAssembly.Module) {
  let collector: CaptureCollector | null = null;
  let listCount = 0;

  /** How the module makes JavaScript values, under the names of this very version of it. */
  const imports: Record<string, (...args: never[]) => unknown> = {
    __wbindgen_init_externref_table() {
      const table = exports.__wbindgen_export_2;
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
    __wbindgen_number_new: (value: number) => collector?.addNumber(value),
    __wbindgen_string_new: (...text: Text) => collector?.addText(...text),
    // An object; then the setting of one of its properties, first by a name known to the module.
    __wbg_new_405e22f390576ce2: () => undefined,
    __wbg_set_3f1d0b984ed272ed: () => undefined,
    __wbg_set_bb8cecf6a62b9f46(_object: unknown, name: number) {
      collector?.addNamed(name);
      return 1;
    },
    // A list, and what is added to it.
    __wbg_new_78feb108b6472713() {
      listCount++;
      return collector?.addList();
    },
    __wbg_push_737cfc8c1432c2c6: (list: number) => collector?.addToList(list),
  };
  for (const { name } of WebAssembly.Module.imports(program)) {
    imports[name] ??= () => {
      throw new Error(`The Rust engine asks for ${name}`);
    };
  }
  const instance = new WebAssembly.Instance(program, { wbg: imports });
  const exports = instance.exports as unknown as Exports;
  exports.__wbindgen_start();

  function readText(address: number, length: number): string {
    return decoder.decode(new Uint8Array(exports.memory.buffer, address >>> 0, length));
  }

  const copyText = (text: string) => copyBytes(encoder.encode(text));

  function copyBytes(bytes: Uint8Array): Text {
    const address = exports.__wbindgen_malloc(bytes.length, 1) >>> 0;
    new Uint8Array(exports.memory.buffer).set(bytes, address);
    return [address, bytes.length];
  }

  /** Lets go of the answer's value and throws its error, if there is one. */
  function finish([value, error, hasFailed]: Answer): void {
    const place = hasFailed ? error : value;
    const thrown = exports.__wbindgen_export_2.get(place);
    exports.__externref_table_dealloc(place);
    if (hasFailed) throw thrown;
  }

  return {
    memory: exports.memory,

    /** Throws the crate's own message for a pattern that it refuses. */
    compile(pattern: string): number {
      const answer = exports.rregex_new(...copyText(pattern));
      if (answer[2]) finish(answer);
      return answer[0];
    },

    free: (regex: number) => exports.__wbg_rregex_free(regex, 0),

    /** With the whole match. */
    countGroups: (regex: number) => exports.rregex_capturesLength(regex),

    /** Start and end of every group of every match. */
    findCaptures(
      regex: number,
      text: string,
      { isGlobal, groups }: { isGlobal: boolean; groups: ReportedGroups },
    ): Int32Array<ArrayBuffer> {
      const bytes = encoder.encode(text);
      const find = isGlobal ? exports.rregex_capturesAll : exports.rregex_captures;
      collector = new CaptureCollector(groups, isGlobal, readText);
      try {
        finish(find(regex, ...copyBytes(bytes)));
        const positions = collector.finish();
        // Both counts agree in ASCII, and in nothing else.
        if (bytes.length !== text.length) countInUtf16(positions, bytes);
        return positions;
      } finally {
        collector = null;
      }
    },

    /** Answers at most 1 without `isGlobal`. */
    countMatches(regex: number, text: string, isGlobal: boolean): number {
      if (!isGlobal) return exports.rregex_isMatch(regex, ...copyText(text));
      listCount = 0;
      finish(exports.rregex_capturesAll(regex, ...copyText(text)));
      // Each match is a list of groups in the list of matches.
      return listCount - 1;
    },

    /** Replaces the first match or all of them by a template ($1, $name, …). */
    replace(regex: number, text: string, template: string, isGlobal: boolean): string {
      const replace = isGlobal ? exports.rregex_replaceAll : exports.rregex_replace;
      const [address, length] = replace(regex, ...copyText(text), ...copyText(template));
      const result = readText(address, length);
      if (length > 0) exports.__wbindgen_free(address, length, 1);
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
