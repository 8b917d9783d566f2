/*
 * Turns matches into export text one match at a time: the groups are filtered, their values are
 * read through a shared table of columns, and the rows go to joinExportRows. A match is fetched
 * only when its piece is asked for, so a preview can stop early. The chosen parts decide about
 * both columns and rows: "full-match" only lets group 0 in, while "non-participating-groups" lets
 * rows in and adds a column.
 */
import type { GroupTable } from "@sievelab/regex-parser";
import type { MatchGroup, MatchResult } from "../../engines/index.ts";
import {
  type ExportFormat,
  type ExportValue,
  joinExportRows,
  toCsvRow,
  toJsonRow,
} from "../export-format.ts";

/** What an export of matches can hold, in the order of its options. */
export const matchExportParts = [
  "full-match",
  "match-text",
  "match-number",
  "group-name",
  "group-number",
  "position",
  "non-participating-groups",
] as const;

export type MatchExportPart = (typeof matchExportParts)[number];

export interface MatchExportOptions {
  format: ExportFormat;
  /**
   * Only tested for membership, so order and duplicates have no effect.
   */
  parts: readonly MatchExportPart[];
  /** From the parse of the pattern: not every engine tells the names of its groups. */
  groupNames: GroupTable;
}

interface MatchExportColumn {
  /** The key in JSON. */
  name: string;
  csvName: string;
  /** What brings the column into the export. */
  part: MatchExportPart;
  /**
   * Null stays null in JSON and becomes an empty field in CSV.
   */
  getValue: (group: MatchGroup, groupNames: GroupTable) => ExportValue;
}

/**
 * Anything but a string counts as no name. The result is null rather than undefined, because
 * JSON.stringify would drop an undefined key from the record.
 */
function getName(groupNames: GroupTable, groupNum: number): string | null {
  const name = groupNames[groupNum];
  return typeof name === "string" ? name : null;
}

/**
 * This order is the order of the JSON keys, the CSV header and the CSV fields. "position" brings
 * in two columns.
 */
const columns: readonly MatchExportColumn[] = [
  {
    name: "matchNum",
    csvName: "match_num",
    part: "match-number",
    getValue: ({ match }) => match,
  },
  {
    name: "content",
    csvName: "content",
    part: "match-text",
    getValue: ({ content }) => content,
  },
  {
    name: "isParticipating",
    csvName: "is_participating",
    part: "non-participating-groups",
    getValue: ({ isParticipating }) => isParticipating,
  },
  {
    name: "groupNum",
    csvName: "group_num",
    part: "group-number",
    getValue: ({ groupNum }) => groupNum,
  },
  {
    name: "groupName",
    csvName: "group_name",
    part: "group-name",
    // The engine's own name comes first; the table only fills in where there is none.
    getValue: ({ groupName, groupNum }, groupNames) => groupName ?? getName(groupNames, groupNum),
  },
  { name: "startPos", csvName: "start_pos", part: "position", getValue: ({ start }) => start },
  { name: "endPos", csvName: "end_pos", part: "position", getValue: ({ end }) => end },
];

/** Writes the matches of a run as text, in pieces that are made when they are asked for. */
export function serializeMatchExport(
  matches: Pick<MatchResult, "matchCount" | "getMatch">,
  { format, parts, groupNames }: MatchExportOptions,
): Generator<string> {
  const shownColumns = columns.filter(({ part }) => parts.includes(part));

  // Group 0 is the whole match. The list may come out empty, which each format has to handle.
  function getGroups(match: number): readonly MatchGroup[] {
    return matches
      .getMatch(match)
      .filter(
        ({ groupNum, isParticipating }) =>
          (groupNum !== 0 || parts.includes("full-match")) &&
          (isParticipating || parts.includes("non-participating-groups")),
      );
  }

  const toRecord = (group: MatchGroup) =>
    Object.fromEntries(
      shownColumns.map(({ name, getValue }) => [name, getValue(group, groupNames)]),
    );

  // Each function writes a whole match as one piece. Outside JSON, groups are joined by the same
  // line break that joinExportRows puts between matches, so all rows form one run of lines.
  const writeMatch: Record<ExportFormat, (groups: readonly MatchGroup[]) => string> = {
    JSON: (groups) => toJsonRow(groups.map(toRecord)),
    JSON_LINES: (groups) => groups.map((group) => JSON.stringify(toRecord(group))).join("\n"),
    CSV: (groups) =>
      groups
        .map((group) => toCsvRow(shownColumns.map(({ getValue }) => getValue(group, groupNames))))
        .join("\n"),
    // Without "match-text" each group still leaves an empty line.
    TEXT: (groups) =>
      groups.map(({ content }) => (parts.includes("match-text") ? content : "")).join("\n"),
  };

  function* writeRows(): Generator<string> {
    if (format === "CSV") {
      // A pattern without groups whose whole matches are left out gives no columns.
      const groupCount = matches.matchCount > 0 ? matches.getMatch(0).length : 0;
      // Counts groups before filtering, so one that took no part in the first match still earns
      // the header. With group 0 alone and no "full-match", 1 > 1 is false and the header is an
      // empty line, as it is without matches.
      const hasColumns = groupCount > (parts.includes("full-match") ? 0 : 1);
      yield hasColumns ? toCsvRow(shownColumns.map(({ csvName }) => csvName)) : "";
    }
    for (let match = 0; match < matches.matchCount; match++) {
      const groups = getGroups(match);
      // An empty line is no JSON value, so JSON Lines skips such a match. The other formats keep
      // its place, JSON with an empty array.
      if (groups.length > 0 || format !== "JSON_LINES") yield writeMatch[format](groups);
    }
  }
  return joinExportRows(format, writeRows());
}
