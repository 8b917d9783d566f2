/*
 * Measures the Rust engine against a native program that is built from bench-native.rs. bench
 * hands the program's path and the opened engine to compareWithNative. buildNative fetches the
 * crates as Debian packages, lays them out as a vendor folder and lets cargo compile against it.
 */
import { execFile } from "node:child_process";
import { mkdirSync, readdirSync, readFileSync, symlinkSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { promisify } from "node:util";
import type { Comparison } from "../bench/comparison.ts";
import { buildOnce, compareWithNative } from "../bench/native.ts";
import { provideArchives, unpackArchive } from "../build/archives.ts";
import type { SourceArchive } from "../build/engine-recipe.ts";
import { openEngine } from "./open-engine.ts";

/** The crate and what it uses; a little older than the engine's. */
const crates = (
  [
    ["regex", "1.11.1-2", "628a25f7400d081681b712ac1a6522d1ff0de1f0f615c9c33a24eec5782b0066"],
    [
      "regex-automata",
      "0.4.9-2",
      "e5a344ed160b27d92337b0dd300a33cd66b000fac1264f93d96ababa7091f459",
    ],
    ["regex-syntax", "0.8.5-1", "0454062c459cc9213350095cbf29aa2e12f06c5f0f09e699df5fd8ca28073b8f"],
    ["aho-corasick", "1.1.3-1", "d1277c6e5f8b8266ec85163b0fcc0314e23a2f41e61acef9e1a5ddf228bdad44"],
    ["memchr", "2.7.4-1", "ac11a7479b256ec5a396c9efe8c8d1c7273b880b68e72b8ddd73618741f1a7fd"],
  ] as const
).map(
  ([crate, version, sha256]): SourceArchive => ({
    file: `librust-${crate}-dev_${version}_amd64.deb`,
    sha256,
    package: `librust-${crate}-dev`,
    kind: "binary",
    release: "trixie",
  }),
);

/** Compares finding all matches and their groups with the crate compiled for this machine. */
export async function bench(): Promise<Comparison[]> {
  return compareWithNative({
    name: "Rust",
    command: [await buildNative()],
    engine: await openEngine(),
    flavor: "rust",
    flags: "gu",
  });
}

async function buildNative(): Promise<string> {
  // Has to come first, because the build below unpacks these archives.
  await provideArchives(crates, (step) => console.log(`rust: ${step}`));
  const source = readFileSync(join(import.meta.dirname, "bench-native.rs"), "utf8");
  return buildOnce("Rust", [crates, source], async (folder) => {
    const vendor = join(folder, "vendor");
    mkdirSync(vendor);
    // Cargo wants a single folder with one subfolder for each crate, while every package unpacks
    // to a registry of its own. Links bring them together without copying; a name that came twice
    // would throw.
    for (const crate of crates) {
      const registry = join(unpackArchive(crate), "usr/share/cargo/registry");
      for (const name of readdirSync(registry))
        symlinkSync(join(registry, name), join(vendor, name));
    }
    writeFileSync(join(folder, "main.rs"), source);
    // `regex = "1"` allows a range of versions. The vendor folder settles it, as it holds only the
    // one listed in `crates`.
    writeFileSync(
      join(folder, "Cargo.toml"),
      `
        [package]
        name = "program"
        version = "0.0.0"
        edition = "2021"
        [[bin]]
        name = "program"
        path = "main.rs"
        [dependencies]
        regex = "1"
      `,
    );
    // The two settings replace crates.io by the vendor folder for this call alone. JSON.stringify
    // puts the path in quotes and escapes it for TOML. With `--offline`, a crate that is absent
    // fails the build instead of being downloaded.
    await promisify(execFile)(
      "cargo",
      [
        ...["--config", 'source.crates-io.replace-with = "vendor"'],
        ...["--config", `source.vendor.directory = ${JSON.stringify(vendor)}`],
        ...["build", "--release", "--offline"],
      ],
      { cwd: folder },
    );
    // Relative to the build folder: cargo puts release builds there, under the name that `[[bin]]`
    // gives.
    return "target/release/program";
  });
}
