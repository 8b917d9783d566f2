import { check, type DraftTextChange, draftTextReferenceSchema } from "@sievelab/schemas";

/** The long texts of one page's draft, which arrive ahead of it and later only as they change. */
export class DraftTexts {
  #texts = new Map<string, string>();

  change({ name, from, to, insert }: DraftTextChange): void {
    const text = this.#texts.get(name) ?? "";
    this.#texts.set(name, text.slice(0, from) + insert + (to === null ? "" : text.slice(to)));
  }

  /** Puts the texts in their places. The others are forgotten once a draft comes without them. */
  insertInto(draft: unknown): unknown {
    const used = new Map<string, string>();
    const insert = (value: unknown): unknown => {
      if (typeof value !== "object" || value === null) return value;
      if (Array.isArray(value)) return value.map(insert);
      if (check(draftTextReferenceSchema, value)) {
        const text = this.#texts.get(value.longText);
        // What is missing leaves a draft that is refused.
        if (text === undefined) return null;
        used.set(value.longText, text);
        return text;
      }
      return Object.fromEntries(Object.entries(value).map(([key, part]) => [key, insert(part)]));
    };
    const complete = insert(draft);
    const hasContent = typeof draft === "object" && draft !== null && "workspace" in draft;
    if (hasContent) this.#texts = used;
    return complete;
  }
}
