import { type EditorState, StateEffect, type StateEffectType, StateField } from "@codemirror/state";

/** A rectangle in pixels of the window. */
export interface ScreenRect {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/** What lies under the pointer. */
export interface HoverData<Token extends object = object> {
  /** The hovered thing; two records with the same object are the same hover. */
  token: Token;
  /** The position of the text that led to it. */
  matchPos: number;
  /** What the tooltip points at. */
  rect: ScreenRect;
}

/** The active hover of one tooltip, kept in the state of its editor. */
export interface HoverStore<Token extends object = object> {
  setActiveHoverToken: StateEffectType<HoverData<Token> | null>;
  tooltipField: StateField<{ activeHoverToken: HoverData<Token> | null }>;
  getActiveHoverToken: (state: EditorState) => HoverData<Token> | null;
}

/** Whether two records mean the same thing, wherever on it the pointer was. */
export function isSameHoverToken(a: HoverData | null, b: HoverData | null): boolean {
  return a?.token === b?.token;
}

export function createHoverStore<Token extends object>(): HoverStore<Token> {
  const setActiveHoverToken = StateEffect.define<HoverData<Token> | null>();
  const tooltipField = StateField.define<{ activeHoverToken: HoverData<Token> | null }>({
    create: () => ({ activeHoverToken: null }),
    update(value, transaction) {
      let active = transaction.docChanged ? null : value.activeHoverToken;
      for (const effect of transaction.effects) {
        if (effect.is(setActiveHoverToken)) active = effect.value;
      }
      return isSameHoverToken(active, value.activeHoverToken)
        ? value
        : { activeHoverToken: active };
    },
  });
  return {
    setActiveHoverToken,
    tooltipField,
    getActiveHoverToken: (state) => state.field(tooltipField, false)?.activeHoverToken ?? null,
  };
}
