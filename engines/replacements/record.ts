/**
 * Writes into `recorded.json` what each language's own program makes of the replacements that stand there,
 * null where it refuses one: `npx tsx engines/replacements/record.ts`, then format the file.
 *
 * Needs of Debian: python3, libpcre2-16-0, perl, golang-go, default-jdk, rustc with librust-regex-dev, g++ with
 * libboost-regex-dev and libicu-dev. .NET is left out: its engine is the language's own library.
 */
import { execSync } from "node:child_process";
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";

/**
 * One text serves all flavours. The keys of `results` are the replacements and so the input of a
 * run; only the values are written anew.
 */
interface Recorded {
  text: string;
  flavors: Record<
    string,
    { pattern: string; flags: string; results: Record<string, string | null> }
  >;
}

/** What a program gets: the replacements as a user writes them, and the rest. */
interface Task {
  text: string;
  pattern: string;
  /**
   * Their order matters: a program's answers carry no name and are matched to the replacements by
   * position.
   */
  replacements: readonly string[];
}

/** A program for a task. It writes "=" and the result, or "!", and U+001E after each. */
interface Program {
  files: Record<string, string>;
  command: string;
}

/** A string literal of all languages here that stands for exactly this text. */
const quote = (value: string) => JSON.stringify(value);

/**
 * Both POSIX flavours run through Boost and differ only in the syntax option. The C++ program
 * catches nothing, so an exception ends it and makes the run throw instead of recording null.
 */
function boostProgram({ text, pattern, replacements }: Task, syntax: string): Program {
  return {
    files: {
      "replace.cpp": `#include <boost/regex/icu.hpp>
#include <iostream>
int main() {
  const auto pattern = boost::make_u32regex(${quote(pattern)}, boost::regex::${syntax});
  for (const std::string by : {${replacements.map(quote).join(", ")}}) {
    const std::string text = ${quote(text)};
    std::cout << "=" << boost::u32regex_replace(text, pattern, by) << "\\x1e\\n";
  }
}
`,
    },
    command: "g++ -std=c++17 replace.cpp -licuuc -licui18n -o replace && ./replace",
  };
}

/**
 * Keyed by the flavour names of recorded.json. Each program must give one answer per replacement,
 * in the given order.
 */
const programs: Record<string, (task: Task) => Program> = {
  // The replacement stands unquoted by us inside a plain literal, so JavaScript reads its escapes
  // as it would a user's. console.log adds the newline that the separator needs after U+001E.
  javascript: ({ text, pattern, replacements }) => ({
    files: {
      "replace.mjs": replacements
        .map((by) => `console.log("=" + ${quote(text)}.replace(/${pattern}/g, "${by}") + "\\x1e");`)
        .join("\n"),
    },
    command: "node replace.mjs",
  }),

  // A raw string leaves the backslashes to re.sub, which has escapes of its own. A refused
  // replacement prints "!" and the loop goes on with the next.
  python: ({ text, pattern, replacements }) => ({
    files: {
      "replace.py": `import re
for by in [${replacements.map((by) => `r"${by}"`).join(", ")}]:
    try:
        print("=" + re.sub(r"${pattern}", by, ${quote(text)}), end="\\x1e\\n")
    except (re.error, IndexError):
        print("!", end="\\x1e\\n")
`,
    },
    command: "python3 replace.py",
  }),

  // The 16-bit library counts in code units, so byte lengths are halved. The output buffer of 8192
  // bytes has room for 4096 units; a longer result gives a negative count too and would be
  // recorded as a refusal.
  pcre2: ({ text, pattern, replacements }) => ({
    files: {
      "replace.py": `import ctypes
library = ctypes.CDLL("libpcre2-16.so.0")
library.pcre2_compile_16.restype = ctypes.c_void_p
size = ctypes.c_size_t
def units(value):
    data = value.encode("utf-16-le")
    return data, size(len(data) // 2)
UTF = 0x00080000
GLOBAL, EXTENDED, UNSET_EMPTY = 0x100, 0x200, 0x400
code = ctypes.c_void_p(library.pcre2_compile_16(
    *units(r"${pattern}"), UTF, ctypes.byref(ctypes.c_int()), ctypes.byref(size()), None))
for by in [${replacements.map((by) => `r"${by}"`).join(", ")}]:
    output, length = ctypes.create_string_buffer(8192), size(4096)
    count = library.pcre2_substitute_16(
        code, *units(${quote(text)}), size(0), GLOBAL | EXTENDED | UNSET_EMPTY, None, None,
        *units(by), output, ctypes.byref(length))
    result = output.raw[:2 * length.value].decode("utf-16-le")
    print("!" if count < 0 else "=" + result, end="\\x1e\\n")
`,
    },
    command: "python3 replace.py",
  }),

  // No program replaces as this flavour does, which is Perl's way for an engine made like Perl's.
  pcre: ({ text, pattern, replacements }) => ({
    files: {
      "replace.pl": `use utf8;
binmode STDOUT, ":utf8";
${replacements
  .map((by) => `print "=" . (${quote(text)} =~ s{${pattern}}{${by}}gr) . "\\x1e\\n";`)
  .join("\n")}
`,
    },
    command: "perl replace.pl",
  }),

  // ReplaceAllString returns no error, so this program never writes "!". The pattern stands
  // between backquotes and therefore cannot contain one.
  golang: ({ text, pattern, replacements }) => ({
    files: {
      "replace.go": `package main
import ("fmt"; "regexp")
func main() {
  pattern := regexp.MustCompile(\`${pattern}\`)
  for _, by := range []string{${replacements.map((by) => `"${by}"`).join(", ")}} {
    fmt.Print("=", pattern.ReplaceAllString(${quote(text)}, by), "\\x1e\\n")
  }
}
`,
    },
    command: "go run replace.go",
  }),

  // A typed `\n` is quoted as `\\n`, and the replace turns it back into `\n`, which Java reads as
  // a newline. A typed `\\n` is quoted with four backslashes and stays, because two more stand
  // before the last two. Java strings have no `\x` escape, so the separator is the octal 036,
  // which is U+001E.
  java: ({ text, pattern, replacements }) => ({
    files: {
      "Replace.java": `class Replace {
  public static void main(String[] arguments) throws Exception {
    var output = new java.io.PrintStream(System.out, true, "UTF-8");
    for (String by : new String[] {${replacements
      // The replacement itself, but for what only the string around it can say.
      .map((by) => quote(by).replace(/(?<!\\\\)\\\\([nt])/g, "\\$1"))
      .join(", ")}}) {
      try {
        output.print("=" + ${quote(text)}.replaceAll(${quote(pattern)}, by) + "\\036\\n");
      } catch (RuntimeException error) {
        output.print("!\\036\\n");
      }
    }
  }
}
`,
    },
    command: "java -Dfile.encoding=UTF-8 Replace.java",
  }),

  // The cargo configuration sends crates.io to the folder of crates that Debian installs, which is
  // what lets `--offline` work. replace_all returns no error, so there is no "!" here either.
  rust: ({ text, pattern, replacements }) => ({
    files: {
      "Cargo.toml": `[package]
name = "replace"
version = "1.0.0"
edition = "2021"
[dependencies]
regex = { version = "1", default-features = false, features = ["std", "unicode"] }
`,
      ".cargo/config.toml": `[source.crates-io]
replace-with = "debian"
[source.debian]
directory = "/usr/share/cargo/registry"
`,
      "src/main.rs": `fn main() {
  let pattern = regex::Regex::new(r"${pattern}").unwrap();
  for by in [${replacements.map((by) => `"${by}"`).join(", ")}] {
    print!("={}\\x1e\\n", pattern.replace_all(${quote(text)}, by));
  }
}
`,
    },
    command: "cargo run --quiet --offline",
  }),

  posix_ere: (task) => boostProgram(task, "extended"),
  posix_bre: (task) => boostProgram(task, "basic"),
};

/**
 * Runs a program in a fresh temporary folder and returns its answers in the order printed, null
 * for a refusal.
 */
function run({ files, command }: Program): (string | null)[] {
  const folder = mkdtempSync(join(tmpdir(), "replacements-"));
  try {
    for (const [name, content] of Object.entries(files)) {
      // Names such as `src/main.rs` and `.cargo/config.toml` need their folders before the file
      // can be written.
      mkdirSync(dirname(join(folder, name)), { recursive: true });
      writeFileSync(join(folder, name), content);
    }
    // A command that exits with a failure throws here, which ends the whole script before
    // recorded.json is touched.
    const output = execSync(command, { cwd: folder, encoding: "utf8" });
    // Each answer ends with the separator, so the last piece is empty and is dropped. With ␞ for
    // U+001E, "=a␞\n!␞\n" splits into "=a", "!" and "", which gives "a" and null.
    const results = output.split("\x1e\n").slice(0, -1);
    // The leading "=" tells a result from a refusal: a result that is itself "!" arrives as "=!"
    // and is kept.
    return results.map((result) => (result === "!" ? null : result.slice(1)));
  } finally {
    // In `finally`, so that the folder goes away after a failed command as well.
    rmSync(folder, { recursive: true });
  }
}

const path = new URL("recorded.json", import.meta.url);
const recorded: Recorded = JSON.parse(readFileSync(path, "utf8"));
for (const [flavor, { pattern, results }] of Object.entries(recorded.flavors)) {
  const replacements = Object.keys(results);
  const program = programs[flavor]?.({ text: recorded.text, pattern, replacements });
  if (!program) throw new Error(`There is no program for ${flavor}`);
  const answers = run(program);
  // With a different number of answers, positions would no longer tell which replacement an answer
  // belongs to.
  if (answers.length !== replacements.length) throw new Error(`${flavor} gave up`);
  replacements.forEach((by, index) => {
    results[by] = answers[index] ?? null;
  });
}
// Written once, after all flavours have answered, so a throw on the way leaves the old record
// whole.
writeFileSync(path, JSON.stringify(recorded));
