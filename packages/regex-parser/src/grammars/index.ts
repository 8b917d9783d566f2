/*
 * Hands out the tokenizers of a flavour as a grammar, one for patterns and one for replacement
 * strings. Two records map each flavour to the function that builds its list, and the getters run
 * that function through getCached at the first request. Later requests get the same object from a
 * map that lives as long as the module, so callers share it and must not change it.
 */
import { numberDotnetNamedGroups } from "../families/conditionals/index.ts";
import type { FlavorGrammar } from "../frame/driver.ts";
import type { RegexFlavor } from "../frame/flavors.ts";
import type { TokenizerDefinition } from "../frame/templates.ts";
import {
  dotnetSubstitutionTokenizers,
  golangSubstitutionTokenizers,
  javaSubstitutionTokenizers,
  javascriptSubstitutionTokenizers,
  pcre2SubstitutionTokenizers,
  pcreSubstitutionTokenizers,
  posixSubstitutionTokenizers,
  pythonSubstitutionTokenizers,
  rustSubstitutionTokenizers,
} from "../replacements/grammars.ts";
import { dotnetRegexTokenizers } from "./dotnet.ts";
import { golangRegexTokenizers } from "./golang.ts";
import { javaRegexTokenizers } from "./java.ts";
import { javascriptRegexTokenizers } from "./javascript.ts";
import { pcreRegexTokenizers } from "./pcre.ts";
import { pcre2RegexTokenizers } from "./pcre2.ts";
import { posixBreRegexTokenizers, posixEreRegexTokenizers } from "./posix.ts";
import { pythonRegexTokenizers } from "./python.ts";
import { rustRegexTokenizers } from "./rust.ts";

/**
 * The records hold functions and not finished lists, so a flavour that nobody asks for costs no
 * building.
 */
type ListBuilder = () => readonly TokenizerDefinition[];

const regexTokenizers: Record<RegexFlavor, ListBuilder> = {
  pcre: pcreRegexTokenizers,
  pcre2: pcre2RegexTokenizers,
  javascript: javascriptRegexTokenizers,
  python: pythonRegexTokenizers,
  golang: golangRegexTokenizers,
  java: javaRegexTokenizers,
  dotnet: dotnetRegexTokenizers,
  rust: rustRegexTokenizers,
  posix_ere: posixEreRegexTokenizers,
  posix_bre: posixBreRegexTokenizers,
};

/**
 * The Record type makes a flavour without an entry a type error. The two POSIX flavours share one
 * builder.
 */
const substitutionTokenizers: Record<RegexFlavor, ListBuilder> = {
  pcre: pcreSubstitutionTokenizers,
  pcre2: pcre2SubstitutionTokenizers,
  javascript: javascriptSubstitutionTokenizers,
  python: pythonSubstitutionTokenizers,
  golang: golangSubstitutionTokenizers,
  java: javaSubstitutionTokenizers,
  dotnet: dotnetSubstitutionTokenizers,
  rust: rustSubstitutionTokenizers,
  posix_ere: posixSubstitutionTokenizers,
  posix_bre: posixSubstitutionTokenizers,
};

/**
 * Patterns and replacements need separate maps because both use the flavour as key; in a shared
 * map, whichever grammar was built first would be returned for both.
 */
const regexGrammarCache = new Map<RegexFlavor, FlavorGrammar>();
const substitutionGrammarCache = new Map<RegexFlavor, FlavorGrammar>();

function createRegexGrammar(flavor: RegexFlavor): FlavorGrammar {
  const tokenizers = regexTokenizers[flavor]();
  // Only .NET patterns get a finalize step, which numbers the named groups at the end. Elsewhere
  // the property is left out and reads as undefined.
  return flavor === "dotnet" ? { tokenizers, finalize: numberDotnetNamedGroups } : { tokenizers };
}

function createSubstitutionGrammar(flavor: RegexFlavor): FlavorGrammar {
  return { tokenizers: substitutionTokenizers[flavor]() };
}

/** The flavour's grammar for patterns, built when it is first asked for. */
export function getRegexGrammar(flavor: RegexFlavor): FlavorGrammar {
  return getCached(regexGrammarCache, flavor, createRegexGrammar);
}

/** The flavour's grammar for replacement strings, built when it is first asked for. */
export function getSubstitutionGrammar(flavor: RegexFlavor): FlavorGrammar {
  return getCached(substitutionGrammarCache, flavor, createSubstitutionGrammar);
}

function getCached(
  cache: Map<RegexFlavor, FlavorGrammar>,
  flavor: RegexFlavor,
  create: (flavor: RegexFlavor) => FlavorGrammar,
): FlavorGrammar {
  let grammar = cache.get(flavor);
  // A grammar is an object and so never falsy, which makes this test enough to tell a missing
  // entry. If create throws, nothing is stored and the next call tries again.
  if (!grammar) {
    grammar = create(flavor);
    cache.set(flavor, grammar);
  }
  return grammar;
}
