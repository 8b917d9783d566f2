import type { Node } from "../pattern/node.ts";
import { ALL_CHARS, type CharSet, union } from "../unicode/char-set.ts";

/**
 * With which code points what follows can begin. "any" also covers that it may match nothing, or that
 * it must be tried in any case; with "end" nothing follows that could fail.
 */
export type FirstChars = CharSet | "any" | "end";

const LINE_BREAK_CHARS: CharSet = [0x0a, 0x0e, 0x85, 0x86, 0x2028, 0x202a];

/** The first code points of a node that is followed by something that begins with `next`. */
export function firstChars(node: Node, next: FirstChars): FirstChars {
  switch (node.kind) {
    case "set":
      return node.set;
    case "sequence":
      return node.items.reduceRight<FirstChars>((later, item) => firstChars(item, later), next);
    case "alternatives":
      return node.branches
        .map((branch) => firstChars(branch, next))
        .reduce((all, first) => either(all, first));
    case "group":
      return firstChars(node.body, next);
    case "atomic":
      return keepsCapture(node.body) ? "any" : firstChars(node.body, next);
    case "repeat":
      if (node.max === 0) return next;
      if (keepsCapture(finalPart(node))) return "any";
      return node.min === 0
        ? either(firstChars(node.body, next), next)
        : firstChars(node.body, next);
    case "assertion":
      return isKnown(next) ? next : "any";
    case "lookahead":
    case "lookbehind":
      return isKnown(next) && !hasCapture(node.body) ? next : "any";
    case "backReference":
      return "any";
    case "lineBreak":
      return LINE_BREAK_CHARS;
    case "cluster":
    case "composedSet":
      return ALL_CHARS;
  }
}

/** The part of a repetition that, once it has matched, may be final; the repeated group itself is not. */
function finalPart(node: Extract<Node, { kind: "repeat" }>): Node {
  return node.mode !== "possessive" && node.body.kind === "group" ? node.body.body : node.body;
}

/**
 * Whether something final can capture without taking anything. The capture then stays although the match
 * goes on to fail, so it must not be left out.
 */
function keepsCapture(body: Node): boolean {
  return hasCapture(body) && canBeEmpty(body);
}

export function either(a: FirstChars, b: FirstChars): FirstChars {
  return isKnown(a) && isKnown(b) ? union(a, b) : "any";
}

export function isKnown(chars: FirstChars): chars is CharSet {
  return typeof chars !== "string";
}

function hasCapture(node: Node): boolean {
  switch (node.kind) {
    case "sequence":
      return node.items.some(hasCapture);
    case "alternatives":
      return node.branches.some(hasCapture);
    case "group":
      return node.number > 0 || hasCapture(node.body);
    case "atomic":
    case "repeat":
    case "lookahead":
    case "lookbehind":
      return hasCapture(node.body);
    default:
      return false;
  }
}

export function canBeEmpty(node: Node): boolean {
  switch (node.kind) {
    case "set":
    case "composedSet":
    case "lineBreak":
    case "cluster":
      return false;
    case "sequence":
      return node.items.every(canBeEmpty);
    case "alternatives":
      return node.branches.some(canBeEmpty);
    case "group":
    case "atomic":
      return canBeEmpty(node.body);
    case "repeat":
      return node.min === 0 || canBeEmpty(node.body);
    case "assertion":
    case "lookahead":
    case "lookbehind":
    case "backReference":
      return true;
  }
}
