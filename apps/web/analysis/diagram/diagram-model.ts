/*
 * Parses a pattern and maps its explanation tree to the nodes of a diagram, without any sizes.
 * combineNodes joins siblings, mapTreeNode handles one item, mapBaseNode picks its kind, and
 * applyRepetition wraps the result in its quantifiers; groups, sets and alternatives lead back to
 * combineNodes or mapTreeNode. Definitions are not returned in place but pushed to a list in the
 * shared context, so each part of the tree must be mapped just once. Token ids are carried along
 * so that a node can be found from a token.
 */
import {
  isLookahead,
  isLookbehind,
  type ParserOptions,
  parseRegex,
  type TokenHighlight,
  type TokenOf,
} from "@sievelab/regex-parser";
import { getTranslation, t } from "@sievelab/translations";
import {
  buildTokenTree,
  createLabelParts,
  describeRepetitionRange,
  type ExplanationContent,
  type ExplanationToken,
  escapeControlCharacters,
  explainToken,
  explanationContentToText,
  finalizeTokenTree,
  getTokenTitle,
  type LabelParts,
} from "../../explanation/index.ts";
import { getTokenClassName } from "../../regex-display/index.ts";

export interface DiagramNodeInfo {
  /** The token itself first, then those that it stands for. */
  tokenIds: number[];
  /** What lights up in the pattern while the node is hovered. */
  marker: TokenHighlight;
  /** The classes of its colours in the pattern. */
  colors: string | undefined;
}

interface NodeBase {
  label: string | null;
  info: DiagramNodeInfo | null;
  /** Of an alternative: what marks all of it. */
  branchInfo?: DiagramNodeInfo;
}

export type AtomTone = "reference" | "flag" | "comment" | "assertion";

export type DiagramNode = NodeBase &
  (
    | { kind: "empty" }
    | { kind: "atom"; tone: AtomTone | null; terminal: "fail" | "accept" | null }
    | { kind: "sequence" | "choice" | "set" | "catalog"; children: DiagramNode[] }
    | { kind: "group"; tone: "group" | "atomic"; child: DiagramNode }
    | { kind: "definition" | "scan"; child: DiagramNode }
    | { kind: "assertion"; direction: "ahead" | "behind"; child: DiagramNode }
    | {
        /**
         * The branches are always two: a missing one is an empty node, so the layout can rely on
         * both.
         */
        kind: "conditional";
        condition: DiagramNode | null;
        branches: [DiagramNode, DiagramNode];
        branchLabels: [string, string];
      }
    | {
        kind: "repeat";
        child: DiagramNode;
        minimum: number;
        /** Infinite without an end. */
        maximum: number;
        /**
         * Null for a multiplier, whose token is not asked for a behaviour.
         */
        behavior: "normal" | "lazy" | "possessive" | null;
      }
  );

export interface DiagramModel {
  /** Null when the pattern has an error. */
  root: DiagramNode | null;
  /** Blocks that the pattern defines but does not match in place. */
  definitions: DiagramNode[];
}

interface DiagramContext {
  labelParts: LabelParts;
  patternAlternatives: number;
  definitions: DiagramNode[];
}

/**
 * One object stands for all empty places, so nodes must be copied, not changed, to add something
 * to them.
 */
const EMPTY: DiagramNode = { kind: "empty", label: null, info: null };

/** Makes a diagram's nodes of a pattern, with the words and the numbers of its explanation. */
export function buildDiagramModel(regex: string, options: ParserOptions): DiagramModel {
  const { tokens, patternError, state } = parseRegex(regex, options);
  if (patternError) return { root: null, definitions: [] };
  const { patternAlternatives } = state.context;
  const labelParts = createLabelParts(tokens);
  const context: DiagramContext = { labelParts, patternAlternatives, definitions: [] };
  // Uses the same label parts as getInfo, which looks tokens up by the indexes in a node's label.
  const tree = finalizeTokenTree(buildTokenTree(tokens, labelParts));
  // Mapping the tree fills context.definitions on the way.
  return { root: combineNodes(tree, context), definitions: context.definitions };
}

/** Several items follow one another; several alternatives are a choice. */
function combineNodes(nodes: ExplanationToken[], context: DiagramContext): DiagramNode {
  // A definition maps to null and drops out here, so "(?(DEFINE)(?<n>x))y" leaves just "y", with
  // no sequence around it.
  const children = nodes.flatMap((node) => mapTreeNode(node, context) ?? []);
  if (children.length < 2) return children[0] ?? EMPTY;
  // Asks the tree's nodes, not the mapped ones, which no longer show that they were alternatives.
  const isChoice = nodes.every(({ token }) => token.type === "alternator");
  return { kind: isChoice ? "choice" : "sequence", label: null, info: null, children };
}

/** A definition leaves its place for the list beside the pattern. */
function mapTreeNode(node: ExplanationToken, context: DiagramContext): DiagramNode | null {
  const base = mapBaseNode(node, context);
  const result = applyRepetition(base, node, context);
  // Looks at the base, because a quantified definition has become a catalog by now and has to
  // leave its place as well.
  if (base.kind !== "definition") return result;
  context.definitions.push(result);
  return null;
}

/**
 * Links a node to its tokens. A source without a label looks up index -1, finds no token and so
 * gets no colours.
 */
function getInfo(
  { source }: ExplanationToken,
  context: DiagramContext,
  ids: readonly number[] = [],
) {
  const token = context.labelParts.tokens[source.label[0] ?? -1];
  return {
    tokenIds: [source.id, ...ids],
    marker: source.marker,
    colors: token && getTokenClassName(token),
  } satisfies DiagramNodeInfo;
}

/** Words of the explanation as a label, which begins with a capital. */
function toLabelText(content: ExplanationContent): string {
  const text = explanationContentToText(content, { translate: getTranslation });
  // Destructuring takes a whole code point, so a first character made of two UTF-16 units is not
  // cut in half. An empty text gives an empty first.
  const [first = ""] = text;
  return escapeControlCharacters(first.toUpperCase() + text.slice(first.length));
}

function explain(
  node: ExplanationToken,
  { patternAlternatives }: DiagramContext,
  mode: "full" | "brief" = "full",
): string | null {
  const { explanation } = explainToken(node, { mode, patternAlternatives });
  // Null means that there is nothing to say, and the node then goes without a label; an
  // alternative goes without its mark.
  return explanation === null ? null : toLabelText(explanation);
}

type Atom = Extract<DiagramNode, { kind: "atom" }>;

function mapBaseNode(node: ExplanationToken, context: DiagramContext): DiagramNode {
  const { token, children } = node;
  // An atom answers for its children's tokens too, as they get no nodes of their own. The extras
  // come last and override the defaults.
  const atom = (label: string | null, extra: Partial<Atom> = {}): Atom => ({
    kind: "atom",
    tone: null,
    terminal: null,
    label,
    info: getInfo(
      node,
      context,
      children.map(({ source }) => source.id),
    ),
    ...extra,
  });
  const asWritten = () => escapeControlCharacters(node.string);
  switch (token.type) {
    case "alternator": {
      const content = combineNodes(children, context);
      if (explain(node, context) === null) return content;
      // The content may be a lone quoted text that already has a branchInfo. Its ids are taken
      // over, or its token would lose its place in the drawing.
      return { ...content, branchInfo: getInfo(node, context, content.branchInfo?.tokenIds) };
    }
    case "group":
      return mapGroupNode(node, token, context);
    case "text":
      // A quantifier repeats only the end of a quoted text.
      if (token.kind === "quoted-literals" && children.some(({ quantifier }) => quantifier)) {
        // In \Qab\E+ only the b repeats, so the letters become nodes of their own, and branchInfo
        // keeps the quoted token linked to all of them.
        return { ...combineNodes(children, context), branchInfo: getInfo(node, context) };
      }
      // JSON.stringify adds the quotes and makes line breaks and quotes inside the text visible.
      return atom(escapeControlCharacters(JSON.stringify(node.value)));
    case "char-class":
      if (token.kind !== "empty") return mapSet(node, context);
      // An empty class matches no character, so the track ends there; its negation matches any
      // character and lets it go on.
      return atom(explain(node, context), { terminal: token.negated ? null : "fail" });
    case "char-class-modifier":
    case "js-char-class-quote":
      return mapSet(node, context);
    case "backreference":
    case "subroutine":
      return atom(explain(node, context), { tone: "reference" });
    case "inline-modifier":
      return atom(explain(node, context), { tone: "flag" });
    case "comment":
      return atom(explain(node, context), { tone: "comment" });
    case "callout":
      return atom(explain(node, context));
    case "verb":
      // Verbs that are not in the table leave the track open.
      return atom(asWritten(), { terminal: verbTerminals[token.verbName] ?? null });
    case "meta": {
      // These match a position and take no character, which the layout shows by round ends.
      const isAssertion = token.kind === "anchor" || token.kind === "word-boundary";
      return atom(toLabelText(getTokenTitle(token)), { tone: isAssertion ? "assertion" : null });
    }
    case "posix-word-boundary":
      return atom(asWritten(), { tone: "assertion" });
    case "text-escape":
      return atom(numberEscapes.has(token.kind) ? asWritten() : toLabelText(getTokenTitle(token)));
    default:
      return atom(asWritten());
  }
}

const verbTerminals: Record<string, Atom["terminal"]> = {
  F: "fail",
  FAIL: "fail",
  ACCEPT: "accept",
};

/** Escapes that say a character's number or name, and no kind of character. */
const numberEscapes = new Set<TokenOf<"text-escape">["kind"]>([
  "control-character",
  "hex",
  "octal",
  "unicode",
  "named-character",
  "collating-element",
  "equivalence-class",
]);

/**
 * Members go through mapTreeNode one by one instead of combineNodes, so a single member still
 * stands in a list and an empty set has no children.
 */
function mapSet(node: ExplanationToken, context: DiagramContext): DiagramNode {
  return {
    kind: "set",
    label: explain(node, context),
    info: getInfo(node, context),
    children: node.children.flatMap((child) => mapTreeNode(child, context) ?? []),
  };
}

function mapGroupNode(
  node: ExplanationToken,
  { kind }: TokenOf<"group">,
  context: DiagramContext,
): DiagramNode {
  const base = { label: explain(node, context), info: getInfo(node, context) };
  if (kind === "conditional" || kind === "version-checker") {
    const [yes, no] = node.children;
    return {
      ...{ ...base, kind: "conditional" },
      // Only a lookaround is drawn; the title alone would not say what any other condition asks.
      label: node.condition ? base.label : explain(node, context, "brief"),
      condition: node.condition && mapTreeNode(node.condition, context),
      branches: [combineNodes(yes ? [yes] : [], context), combineNodes(no ? [no] : [], context)],
      branchLabels: [t("Yes"), t("No")],
    };
  }
  // Comes after the return for conditionals, which map their branches themselves. Mapping the
  // children twice would list the definitions inside them twice.
  const child = combineNodes(node.children, context);
  switch (kind) {
    case "define-structure": {
      // Its parts stand beside one another: nothing leads through them.
      const content = child.kind === "sequence" ? { ...child, kind: "catalog" as const } : child;
      return { ...base, kind: "definition", child: content };
    }
    case "scan-substring":
      return { ...base, kind: "scan", child };
    case "atomic":
    case "atomic-script-run":
      return { ...base, kind: "group", tone: "atomic", child };
    default:
      if (isLookahead(node.token)) return { ...base, kind: "assertion", direction: "ahead", child };
      if (isLookbehind(node.token)) {
        return { ...base, kind: "assertion", direction: "behind", child };
      }
      return { ...base, kind: "group", tone: "group", child };
  }
}

/** Puts each link of a quantifier chain around what the links before it repeat. */
function applyRepetition(
  node: DiagramNode,
  { quantifier }: ExplanationToken,
  context: DiagramContext,
): DiagramNode {
  if (!quantifier) return node;
  // A quantifier without links counts as its own single link. The first link ends up innermost:
  // with links for {2} and {3}, the box for 3 surrounds the one for 2.
  const links = quantifier.children.length > 0 ? quantifier.children : [quantifier];
  return links.reduce<DiagramNode>((child, link) => {
    const { token } = link;
    if (token.type !== "quantifier" && token.type !== "quantifier-multiplier") {
      throw new Error(`Unexpected repetition token: ${token.type}`);
    }
    const { from: minimum, to: maximum } = token;
    const label = toLabelText(describeRepetitionRange(minimum, maximum));
    // The chain repeats the quantifier as a link of its own, so that link also takes the id of the
    // quantifier it stands for.
    const isCopy = link !== quantifier && token.type === "quantifier";
    const info = getInfo(link, context, isCopy ? [quantifier.source.id] : []);
    // A definition is not matched in place, so its quantifier becomes a labelled box without a
    // loop.
    if (child.kind === "definition") return { kind: "catalog", label, info, children: [child] };
    return {
      kind: "repeat",
      label: minimum === 0 && maximum === 1 ? null : label,
      info,
      child,
      minimum,
      maximum,
      behavior: token.type === "quantifier" ? token.behavior : null,
    };
  }, node);
}
