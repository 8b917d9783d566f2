import { isRecord } from "@sievelab/shared";

/** Stands for what cannot be read, as where an answer broke off. */
const unreadable = {};

/** What a model thinks before it answers; the mark at its start or at its end can be missing. */
const thoughts =
  /^\s*<think(?:ing)?>.*?(?:<\/think(?:ing)?>|$)|^(?!\s*[{`]).*?<\/think(?:ing)?>(?=\s*(?:[{`]|\n))/s;

/**
 * A text in JSON, closed or cut off. A quote that nothing of JSON follows belongs to the text: the model
 * forgot its backslash. Every way through it ends, so it takes no longer than the text is long.
 */
const jsonText = '"(?:[^"\\\\]|\\\\[^]?|"(?!\\s*[,:}\\]]))*(?:"|$)';

/**
 * Finds what a model answers: the members of its JSON, whatever stands around and in between, or its
 * words as the message when it wrote no JSON. Null for what nobody can read.
 */
export function readAnswerText(answer: string): Record<string, unknown> | null {
  const text = answer.replace(thoughts, "").trim();
  const records = findObjects(text).flatMap((json) => {
    const value = parseLoosely(json) ?? readMembers(json);
    // Some put the answer into a record of its own.
    return isRecord(value) ? [value, ...Object.values(value)].filter(isAnswer) : [];
  });
  if (records.length > 0) return Object.assign({}, ...records);
  if (text === "") return null;
  return /\{\s*"/.test(text) ? null : { message: text };
}

const isAnswer = (value: unknown): value is Record<string, unknown> =>
  isRecord(value) &&
  ["message", "regex", "tests", "testStrings", "layers"].some((name) => name in value);

/** The outermost objects in a text; the last one may be cut off. */
function findObjects(text: string): string[] {
  const objects: string[] = [];
  const opening = /\{(?=\s*")/g;
  for (let found = opening.exec(text); found; found = opening.exec(text)) {
    const end = findObjectEnd(text, found.index);
    objects.push(text.slice(found.index, end));
    opening.lastIndex = end;
  }
  return objects;
}

function findObjectEnd(text: string, start: number): number {
  const part = new RegExp(`${jsonText}|[{}]`, "g");
  part.lastIndex = start;
  let depth = 0;
  for (let found = part.exec(text); found; found = part.exec(text)) {
    if (found[0] === "{") depth += 1;
    if (found[0] === "}") depth -= 1;
    if (depth === 0) return part.lastIndex;
  }
  return text.length;
}

const foreignWords: Record<string, string> = { None: "null", True: "true", False: "false" };

/** Reads JSON with the slips that models make in it; undefined when it is more than that. */
function parseLoosely(json: string): unknown {
  const part = new RegExp(`${jsonText}|//.*|,(?=\\s*[}\\]])|\\b(?:None|True|False)\\b`, "g");
  const repaired = json.replace(part, (found) =>
    found.startsWith('"') ? repairText(found) : (foreignWords[found] ?? ""),
  );
  try {
    return JSON.parse(repaired);
  } catch {
    return undefined;
  }
}

/**
 * Escapes what has to be in a text of JSON. A backslash before any other letter is one of a pattern, and
 * so is that of \b: JSON means a backspace by it, which nobody writes.
 */
function repairText(text: string): string {
  const inside = text
    .slice(1, -1)
    .replace(/\\(?:["\\/nrtf]|u[\dA-Fa-f]{4})|["\\\p{Cc}]/gu, (found) =>
      found.length > 1 ? found : JSON.stringify(found).slice(1, -1),
    );
  return `"${inside}"`;
}

/** Reads the members of an object one by one: one that is broken or cut off costs only itself. */
function readMembers(json: string): Record<string, unknown> {
  const { parts, rest } = splitParts(json);
  return Object.fromEntries([
    ...parts.flatMap((part) => readMember(part)),
    ...readMember(rest, true),
  ]);
}

function readMember(part: string, isCutOff = false): [name: string, value: unknown][] {
  const [, name, value = ""] = /^\s*"(\w+)"\s*:\s*(.*)$/s.exec(part) ?? [];
  if (!name) return [];
  const whole = isCutOff ? undefined : parseLoosely(value);
  return [[name, whole ?? (value.startsWith("[") ? readItems(value) : unreadable)]];
}

function readItems(json: string): unknown[] {
  const { parts, rest } = splitParts(json);
  const items = parts.map((part) => parseLoosely(part) ?? unreadable);
  return rest.trim() ? [...items, unreadable] : items;
}

/** More than any answer has; each takes its time. */
const MOST_PARTS = 1000;

/** Takes what stands in brackets apart at its commas; `rest` is what nothing ends. */
function splitParts(json: string): { parts: string[]; rest: string } {
  const sign = new RegExp(`${jsonText}|[{}[\\],]`, "g");
  const parts: string[] = [];
  let start = 1;
  let depth = 0;
  for (const { 0: found, index } of json.matchAll(sign)) {
    if (found === "{" || found === "[") depth += 1;
    if (depth === 1 && (found === "," || found === "}" || found === "]")) {
      parts.push(json.slice(start, index));
      start = index + 1;
    }
    if (found === "}" || found === "]") depth -= 1;
    if (depth === 0) return { parts: parts.filter((part) => part.trim()), rest: "" };
    if (parts.length === MOST_PARTS) break;
  }
  return { parts, rest: json.slice(start) };
}
