/*
 * Builds fresh parser states from small option sets and checks which value wins when defaults,
 * flags and overrides meet.
 */
import { describe, expect, it } from "vitest";
import { createParserState, type ParserOptions } from "./state.ts";

const create = (options: Partial<ParserOptions>) =>
  createParserState("regex", { flavor: "pcre2", flags: "", ...options });

describe("createParserState", () => {
  it("takes over a pattern's groups without touching anything else", () => {
    const state = create({
      overrideState: {
        tables: { subpatternNames: ["a"], subpatternByNumber: { 3: "a" } },
        status: { captureGroupCount: 3 },
      },
    });
    // A list in the override replaces the fresh one, while records merge key by key, so counts
    // that aren't given stay 0 and the name map stays empty.
    expect(state.tables.subpatternNames).toEqual(["a"]);
    expect(state.tables.subpatternByNumber).toEqual({ 3: "a" });
    expect(state.status).toMatchObject({ captureGroupCount: 3, namedCaptureGroupCount: 0 });
    expect(state.tables.subpatternByName.size).toBe(0);
  });

  it("works Unicode out again from overridden flags", () => {
    // The flags option is empty here, so Unicode can only come from the override, which is merged
    // before the mode is resolved.
    const { unicode } = create({ overrideState: { flags: { current: ["u"] } } });
    expect(unicode).toMatchObject({ parsingEnabled: true, identifierParsingMode: "unicode" });
  });

  it("lets given line terminators win over the flags", () => {
    // The expected string is a backslash and a letter, not a newline.
    expect(create({ flavor: "java", flags: "d" }).tables.lineTerminators).toEqual(["\\n"]);
    const overrideState = { tables: { lineTerminators: ["\\r"] } };
    const state = create({ flavor: "java", flags: "d", overrideState });
    expect(state.tables.lineTerminators).toEqual(["\\r"]);
  });

  it("reads only the flavour's own features", () => {
    const featureFlags = { python: { callouts: false }, pcre2: { callouts: false } };
    // The two values not given here come from the flavour's defaults.
    expect(create({ featureFlags }).env.featureFlags).toEqual({
      callouts: false,
      maxVariableLengthLookbehind: 255,
      utfMode: 8,
    });
    expect(create({ flavor: "python", featureFlags }).env.featureFlags).toEqual({});
  });
});
