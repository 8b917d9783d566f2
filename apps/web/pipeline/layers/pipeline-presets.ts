/*
 * Defines the ready-made layers that the menu offers, in one list for each submenu. Three small
 * builders add what all of these layers share and fix the operation, so an entry only pairs a
 * label with a pattern and, where they vary, flags and a substitution. The longer patterns come
 * from a module of their own and are written with blanks and comments, so they work only with the
 * flag x. The labels are functions, which delays the translation until a menu is shown.
 */
import type { PipelineLayer } from "@sievelab/schemas";
import { t } from "@sievelab/translations";
import type { WithoutKey } from "../../page/index.ts";
import {
  cards,
  createMessagePattern,
  createRequestPattern,
  dates,
  emailAddresses,
  hashes,
  ipv4Addresses,
  ipv6Addresses,
  macAddresses,
  urls,
  uuids,
} from "./preset-patterns.ts";

/** A layer that is ready to run. */
export interface PipelinePreset {
  /** Also names the layer, in the language of the moment in which it is added. */
  getLabel: () => string;
  layer: WithoutKey<PipelineLayer>;
}

/**
 * The name stays null until the menu puts the label there. The delimiter has to remain a slash,
 * because the patterns escape slashes for it. The const assertion keeps type and flavor literal,
 * so that a spread fits the layer type.
 */
const common = {
  name: null,
  disabled: false,
  type: "regex",
  flavor: "pcre2",
  delimiter: "/",
} as const;

const replace = (
  getLabel: () => string,
  regex: string,
  flags: string,
  substitution: string,
): PipelinePreset => ({
  getLabel,
  layer: { ...common, operation: "replace", regex, flags, substitution, settings: {} },
});

/** Writes every match into a line of its own. */
const extract = (getLabel: () => string, regex: string, flags: string): PipelinePreset => ({
  getLabel,
  layer: { ...common, operation: "extract", regex, flags, substitution: "$0\\n", settings: {} },
});

/**
 * The flag m lets the ^ in these patterns match at each start of a line, and x drops their blanks
 * and comments. A filter keeps or removes lines, so it has no substitution.
 */
const keepLines = (getLabel: () => string, regex: string): PipelinePreset => ({
  getLabel,
  layer: {
    ...common,
    operation: "filter-lines",
    regex,
    flags: "gmx",
    settings: { mode: "keep" },
  },
});

/**
 * The blank in the first pattern counts despite the flag x, because it stands in a character
 * class. In the second, \r\n? takes a pair as one ending, so "a\r\nb\rc" becomes "a\nb\nc" without
 * empty lines in between.
 */
export const textPresets: readonly PipelinePreset[] = [
  replace(() => t("Collapse spaces and tabs"), "[ \\t]+", "gx", " "),
  replace(() => t("Normalize line endings to LF"), "\\r\\n?", "gx", "\\n"),
];

export const redactPresets: readonly PipelinePreset[] = [
  replace(() => t("Redact {1}", t("credit-card candidates")), cards, "gx", "[CARD]"),
  replace(() => t("Redact email addresses"), emailAddresses, "gixu", "[EMAIL]"),
  replace(() => t("Redact {1}", "IPv4"), ipv4Addresses, "gx", "[IP]"),
  replace(() => t("Redact {1}", "IPv6"), ipv6Addresses, "gix", "[IP]"),
  replace(() => t("Redact MAC addresses"), macAddresses, "gix", "[MAC]"),
];

/**
 * Where a kind can also be redacted, pattern and flags are the same as there, so both find the
 * same matches. Change them together.
 */
export const extractPresets: readonly PipelinePreset[] = [
  extract(() => t("Extract {1}", t("credit-card candidates")), cards, "gx"),
  extract(() => t("Extract email addresses"), emailAddresses, "gixu"),
  extract(() => t("Extract HTTP(S) URLs"), urls, "gixu"),
  extract(() => t("Extract {1}", "IPv4"), ipv4Addresses, "gx"),
  extract(() => t("Extract {1}", "IPv6"), ipv6Addresses, "gix"),
  extract(() => t("Extract MAC addresses"), macAddresses, "gix"),
  extract(() => t("Extract ISO dates"), dates, "gx"),
  extract(() => t("Extract UUIDs"), uuids, "gix"),
  extract(() => t("Extract hash candidates (32/40/64 hex)"), hashes, "gix"),
];

/**
 * The group around the severities keeps the alternatives inside the brackets; without it, each bar
 * would split the whole pattern. The blanks around the words vanish with the flag x.
 */
export const filterPresets: readonly PipelinePreset[] = [
  keepLines(() => t("Keep NGINX 4xx requests"), createRequestPattern(4)),
  keepLines(() => t("Keep NGINX 5xx requests"), createRequestPattern(5)),
  keepLines(
    () => t("Keep NGINX errors"),
    createMessagePattern(" (?:error | crit | alert | emerg) "),
  ),
  keepLines(() => t("Keep NGINX warnings"), createMessagePattern("warn")),
  keepLines(() => t("Keep NGINX info messages"), createMessagePattern("info")),
];
