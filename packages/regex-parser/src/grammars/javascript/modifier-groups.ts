/*
 * Reads groups that switch flags for their content, by giving the shared modifier group tokenizer
 * JavaScript's flag letters and limits.
 */
import {
  createModifierGroupToken,
  modifierGroupTokenizer,
} from "../../families/modifiers/index.ts";
import { inlineModifiers } from "../../frame/character-tables.ts";
import { outsideCharClass, type TokenizerDefinition } from "../../frame/templates.ts";

/** Reads `(?i-m:` and its like, which not every engine has. */
export function javascriptModifierGroupTokenizer(): TokenizerDefinition {
  return {
    ...modifierGroupTokenizer({
      flags: inlineModifiers.javascript,
      allowFlagRemoval: true,
      allowDanglingHyphen: true,
      // A flag may not be repeated, as in `(?ii:a)`.
      tokenFn: (context) => createModifierGroupToken(context, { allowDuplicates: false }),
    }),
    // Only an explicit false turns these groups off; an unset feature flag leaves them on.
    preflight: (state) =>
      outsideCharClass(state) && state.env.featureFlags.modifierGroups !== false,
  };
}
