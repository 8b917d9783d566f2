/*
 * Defines the entries that are chains of layers rather than single patterns. Their workspaces are
 * written out in full, without createPatternEntry, and hold an initial input in place of test
 * strings and unit tests. The text runs through the layers from first to last, each working on
 * what the one before it left, so their order is part of the result.
 */
import type { FirstEntry } from "./create-entry.ts";

/**
 * Spread first into a layer, so that properties written after it win: sort-lines replaces the
 * empty settings with its direction. `as const` keeps "text" a literal type.
 */
const plain = { type: "text", name: null, disabled: false, settings: {} } as const;
/**
 * The regex layers share `gm`, so `^` holds at every line, and the slash as delimiter, which is
 * why a slash in a pattern is escaped. There are no settings here: each layer adds its own.
 */
const pattern = {
  type: "regex",
  name: null,
  disabled: false,
  flags: "gm",
  delimiter: "/",
  flavor: "pcre2",
} as const;

/**
 * Trimming comes before unique-lines, or "plums" with blanks around it would differ from "plums"
 * without. The login entry keeps three of four lines, extracts three addresses and ends with two.
 * In the subtitles, an unclosed bracket may run over a line break but not over an empty line, so
 * remove-empty-lines has to come after the sounds are gone; earlier, a sad face could swallow the
 * speech up to the next closing bracket.
 */
export const pipelines: FirstEntry[] = [
  {
    title: "Tidy up a list",
    description: `Paste a list from anywhere: it removes duplicates, empty lines and the blanks around each line, and sorts the rest.

**Its limits:** Lines that differ only in their capitals count as two.`,
    workspace: {
      editorMode: "text-pipeline",
      initialInput: "  pears\napples\n\n  plums  \napples\nPears",
      layers: [
        { ...plain, operation: "trim-lines" },
        { ...plain, operation: "remove-empty-lines" },
        { ...plain, operation: "unique-lines" },
        {
          ...plain,
          operation: "sort-lines",
          settings: { direction: "ascending" },
        },
      ],
    },
  },
  {
    title: "Who tried to log in",
    description: `Keeps the failed logins of an SSH log, takes the addresses out of them, and lists each one once.

**Its limits:** IPv6 addresses, and how often each one tried.`,
    workspace: {
      editorMode: "text-pipeline",
      initialInput: `Oct 10 13:55:36 gull sshd[7]: Failed password for root from 10.0.0.9 port 4022 ssh2
Oct 10 13:55:39 gull sshd[7]: Accepted publickey for ada from 10.0.0.4 port 4100 ssh2
Oct 10 13:55:41 gull sshd[8]: Failed password for invalid user test from 10.0.0.7 port 4023 ssh2
Oct 10 13:55:44 gull sshd[9]: Failed password for root from 10.0.0.9 port 4031 ssh2`,
      layers: [
        {
          ...pattern,
          operation: "filter-lines",
          regex: "Failed password",
          settings: { mode: "keep" },
        },
        {
          ...pattern,
          operation: "extract",
          regex: String.raw`from (\d+(?:\.\d+){3}) port`,
          substitution: "$1\n",
          settings: {},
        },
        { ...plain, operation: "unique-lines" },
      ],
    },
  },
  {
    title: "Clean up subtitles",
    description: `Drops the numbers, times and formatting of an SRT file and all sounds in brackets, and closes the gaps that are left: what remains is the text that is spoken.

**Its limits:** Who speaks: names before a colon stay.`,
    workspace: {
      editorMode: "text-pipeline",
      initialInput: `1
00:00:01,000 --> 00:00:03,500
[wind howls]
Is anybody there?

2
00:00:04,000 --> 00:00:06,000
ADA: Only the
gulls. (laughs)`,
      layers: [
        {
          ...pattern,
          name: "Numbers and times",
          operation: "replace",
          regex: String.raw`^\d+\h*\R[\d:,.]+ --> [\d:,.]+\V*`,
          substitution: "",
          settings: {},
        },
        {
          ...pattern,
          name: "Formatting",
          operation: "replace",
          regex: String.raw`<\/?[a-z][^<>\r\n]*>|\{\\[^{}\r\n]*\}`,
          substitution: "",
          settings: {},
        },
        {
          ...pattern,
          name: "Sounds",
          operation: "replace",
          // A bracket that is never closed, such as that of a sad face, ends with its own lines.
          regex: String.raw`\[(?:[^\]\r\n]++|\R(?!\h*\R))*+\]|\((?:[^)\r\n]++|\R(?!\h*\R))*+\)`,
          substitution: "",
          settings: {},
        },
        { ...plain, operation: "trim-lines" },
        { ...plain, operation: "remove-empty-lines" },
      ],
    },
  },
];
