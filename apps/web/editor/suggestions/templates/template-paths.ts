import type {
  ChoiceElement,
  RepeatElement,
  SlotElement,
  SlotSource,
  SyntaxTemplate,
  TemplateElement,
} from "@sievelab/regex-parser";

/** One way to write a slot's value: bare, in angle brackets, behind a sign. */
export interface SlotForm {
  prefix: string;
  suffix: string;
  source: SlotSource | undefined;
}

/** How often a slot may be written, and what stands between two of its occurrences. */
export interface SlotRepeat {
  separator: string;
  min: number;
  /** Infinite without a bound. */
  max: number;
}

/** Syntax that may follow a slot and is not part of every instance, such as the "," of "{2,5}". */
export interface SlotContinuation {
  /** Typing it asks for the continuation. */
  trigger: string;
  text: string;
  /** The slot that the continuation holds, and where in its text that begins. */
  target: { slot: TemplateSlot; offset: number } | undefined;
}

/** A part of a form that the user fills in. All paths of a template share it. */
export interface TemplateSlot {
  /** Its place among the slots of the template. */
  index: number;
  name: string;
  canBeEmpty: boolean;
  forms: readonly SlotForm[];
  /** What closes the slot when nothing optional follows; empty when nothing closes it. */
  exit: string;
  continuations: SlotContinuation[];
  repeat: SlotRepeat | undefined;
}

export type PathNode =
  | { type: "literal"; value: string }
  /** `followingLiteral` ends the value; it is empty where the value runs on to the end. */
  | { type: "slot"; slot: TemplateSlot; followingLiteral: string }
  /** Where the body goes. */
  | { type: "cursor"; followingLiteral: string };

/** One straight way through a template: its optional parts are either in it or not. */
export type TemplatePath = readonly PathNode[];

const compiledPaths = new WeakMap<SyntaxTemplate, readonly TemplatePath[]>();

/** Unfolds a template into its paths, those without an optional part first. */
export function compileSyntaxTemplate(syntax: SyntaxTemplate): readonly TemplatePath[] {
  let paths = compiledPaths.get(syntax);
  if (!paths) {
    paths = compile(syntax.template);
    compiledPaths.set(syntax, paths);
  }
  return paths;
}

function compile(template: readonly TemplateElement[]): TemplatePath[] {
  let paths: TemplatePath[] = [[]];
  let lastSlot: TemplateSlot | undefined;
  let slotCount = 0;
  for (const [position, element] of template.entries()) {
    const exit = getLiteralTextAfter(template, position);
    if (element.type === "literal") {
      lastSlot = undefined;
      paths = paths.map((path) => appendLiteral(path, element.value));
    } else if (element.type === "cursor") {
      paths = paths.map((path) => [...path, { type: "cursor", followingLiteral: "" }]);
    } else if (element.type === "repeat") {
      const part = compileRepeat(element, slotCount, exit);
      if (part.slot) slotCount++;
      if (element.max === 0) continue;
      if (element.min > 0) {
        lastSlot = part.slot;
        paths = paths.map((path) => [...path, ...part.nodes]);
        continue;
      }
      if (lastSlot) lastSlot.continuations.push(toContinuation(part));
      paths = paths.flatMap((path) => [path, [...path, ...part.nodes]]);
    } else {
      lastSlot = makeTemplateSlot(element, slotCount++, exit);
      const node: PathNode = { type: "slot", slot: lastSlot, followingLiteral: "" };
      paths = paths.map((path) => [...path, node]);
    }
  }
  return paths.map(findFollowingLiterals);
}

function appendLiteral(path: TemplatePath, value: string): TemplatePath {
  const last = path.at(-1);
  if (last?.type !== "literal") return [...path, { type: "literal", value }];
  return [...path.slice(0, -1), { type: "literal", value: last.value + value }];
}

function findFollowingLiterals(path: TemplatePath): TemplatePath {
  return path.map((node, index) => {
    const next = path[index + 1];
    if (node.type === "literal" || next?.type !== "literal") return node;
    return { ...node, followingLiteral: next.value };
  });
}

/** The next fixed text behind an element, unless something that must be written stands before it. */
function getLiteralTextAfter(template: readonly TemplateElement[], position: number): string {
  for (const element of template.slice(position + 1)) {
    if (element.type === "literal") {
      if (element.value) return element.value;
    } else if (element.type !== "repeat" || element.min > 0) {
      return "";
    }
  }
  return "";
}

/** A slot between the literals around it. */
interface FormParts {
  prefix: string;
  element: SlotElement | ChoiceElement | undefined;
  suffix: string;
}

function splitForm(elements: readonly TemplateElement[]): FormParts {
  const parts: FormParts = { prefix: "", element: undefined, suffix: "" };
  for (const element of elements) {
    if (element.type === "slot" || element.type === "choice") parts.element = element;
    else if (element.type === "literal")
      parts[parts.element ? "suffix" : "prefix"] += element.value;
  }
  return parts;
}

function makeTemplateSlot(
  element: SlotElement | ChoiceElement,
  index: number,
  exit: string,
): TemplateSlot {
  const alternatives = element.type === "choice" ? element.alternatives : [[element]];
  const slots = alternatives.flatMap((alternative) => {
    const { prefix, element: slot, suffix } = splitForm(alternative);
    return slot?.type === "slot" ? [{ prefix, slot, suffix }] : [];
  });
  return {
    index,
    name: slots[0]?.slot.name ?? "",
    canBeEmpty: slots.some(({ prefix, slot, suffix }) => slot.canBeEmpty && !prefix && !suffix),
    forms: slots.map(({ prefix, slot, suffix }) => ({ prefix, suffix, source: slot.source })),
    exit,
    continuations: [],
    repeat: undefined,
  };
}

interface RepeatPart {
  leading: string;
  slot: TemplateSlot | undefined;
  trailing: string;
  nodes: readonly PathNode[];
}

function compileRepeat(repeat: RepeatElement, slotIndex: number, exit: string): RepeatPart {
  const { min, max = Number.POSITIVE_INFINITY } = repeat;
  const { prefix: leading, element, suffix: trailing } = splitForm(repeat.nodes);
  const separator = element ? trailing + (repeat.separator ?? "") + leading : leading;
  checkRepeatBounds(min, max, separator);
  const nodes: PathNode[] = leading ? [{ type: "literal", value: leading }] : [];
  if (!element) {
    if (max > 0 && (min !== 0 || max !== 1)) {
      throw new Error("A repeated literal requires bounds 0..1");
    }
    return { leading, slot: undefined, trailing, nodes };
  }
  const slot: TemplateSlot = {
    ...makeTemplateSlot(element, slotIndex, repeat.terminator ?? exit),
    repeat: { separator, min, max },
  };
  nodes.push({ type: "slot", slot, followingLiteral: "" });
  if (trailing) nodes.push({ type: "literal", value: trailing });
  return { leading, slot, trailing, nodes };
}

function checkRepeatBounds(min: number, max: number, separator: string): void {
  const isBound = (value: number) => Number.isInteger(value) || value === Number.POSITIVE_INFINITY;
  if (!Number.isInteger(min) || min < 0 || !isBound(max) || max < min) {
    throw new Error("Repeated syntax requires integer bounds with 0 <= min <= max");
  }
  if (max > 1 && !separator) {
    throw new Error("Repeated syntax requires a non-empty separator between occurrences");
  }
}

function toContinuation({ leading, slot, trailing }: RepeatPart): SlotContinuation {
  if (!leading) {
    throw new Error("An optional repeated pattern after a slot requires a leading literal");
  }
  return {
    trigger: leading,
    text: leading + trailing,
    target: slot && { slot, offset: leading.length },
  };
}
