/** The element ids of the list. Only the editor with the focus has one, so they are unique. */
export const LIST_ID = "pattern-suggestions";

export function getOptionId(index: number): string {
  return `${LIST_ID}-${index}`;
}
