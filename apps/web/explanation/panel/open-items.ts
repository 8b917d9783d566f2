import { getTokenHighlight } from "@sievelab/regex-parser";
import { useCallback, useState } from "react";
import type { ExplanationNode } from "../pattern/explanation-node.ts";
import { getDefaultExpandedNodes, hasInside } from "./tree-lines.ts";

/** What stands open of a pattern's explanation. */
interface OpenItems {
  regex: string;
  /** None while the pattern has errors. */
  nodes: readonly ExplanationNode[];
  open: ReadonlySet<ExplanationNode>;
  /** The items by their places in the pattern, which outlive the nodes. */
  places: readonly ItemPlace[];
}

interface ItemPlace {
  type: string;
  /** Where the first and the last character of the item stand. */
  first: number;
  last: number;
  isOpen: boolean;
}

export type SetOpen = (nodes: Iterable<ExplanationNode>, isOpen: boolean) => void;

/** What was opened or closed stays so while the pattern changes around it. */
export function useOpenItems(
  regex: string,
  nodes: readonly ExplanationNode[],
): [open: ReadonlySet<ExplanationNode>, setOpen: SetOpen] {
  const [state, setState] = useState<OpenItems>({
    regex: "",
    nodes: [],
    open: new Set(),
    places: [],
  });
  if (regex !== state.regex || nodes !== state.nodes) setState(followPattern(state, regex, nodes));
  const setOpen: SetOpen = useCallback((changed, isOpen) => {
    setState((last) => {
      const open = new Set(last.open);
      for (const node of changed) isOpen ? open.add(node) : open.delete(node);
      return { ...last, open, places: listPlaces(last.nodes, open) };
    });
  }, []);
  return [state.open, setOpen];
}

function followPattern(
  previous: OpenItems,
  regex: string,
  nodes: readonly ExplanationNode[],
): OpenItems {
  const places = movePlaces(previous.places, previous.regex, regex);
  if (nodes.length === 0) return { regex, nodes, open: new Set(), places };
  const wasOpen = new Map(places.map((place) => [getKey(place), place.isOpen]));
  const atFirst = getDefaultExpandedNodes(nodes);
  const open = new Set(
    listItems(nodes).filter((node) => wasOpen.get(getKey(findPlace(node))) ?? atFirst.has(node)),
  );
  return { regex, nodes, open, places: listPlaces(nodes, open) };
}

const listItems = (nodes: readonly ExplanationNode[]): ExplanationNode[] =>
  nodes.flatMap((node) => (hasInside(node) ? [node, ...listItems(node.children)] : []));

const listPlaces = (nodes: readonly ExplanationNode[], open: ReadonlySet<ExplanationNode>) =>
  listItems(nodes).map((node) => ({ ...findPlace(node), isOpen: open.has(node) }));

const getKey = ({ type, first }: Omit<ItemPlace, "isOpen">) => `${type} ${first}`;

function findPlace({ token }: ExplanationNode): Omit<ItemPlace, "isOpen"> {
  if (!token) return { type: "pattern", first: -1, last: -1 };
  const { type, position } = token;
  const { start, end } = position;
  // The first alternative has no sign of its own: it belongs to what stands before it.
  if (start === end) return { type, first: start - 1, last: start - 1 };
  return { type, first: start, last: (getTokenHighlight(token).primary?.end ?? end) - 1 };
}

/** Where the items stand after an edit, without those that lost one of their ends. */
function movePlaces(places: readonly ItemPlace[], before: string, after: string): ItemPlace[] {
  const limit = Math.min(before.length, after.length);
  // The end first: then a group typed before another one does not pass for it, though both begin alike.
  let tail = 0;
  while (tail < limit && before.at(-1 - tail) === after.at(-1 - tail)) tail++;
  let head = 0;
  while (head < limit - tail && before[head] === after[head]) head++;
  const move = (offset: number): number | undefined => {
    if (offset < head) return offset;
    return offset >= before.length - tail ? offset + after.length - before.length : undefined;
  };
  return places.flatMap((place) => {
    const first = move(place.first);
    const last = move(place.last);
    return first === undefined || last === undefined ? [] : [{ ...place, first, last }];
  });
}
