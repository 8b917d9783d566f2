/*
 * Reads the escaped parentheses of basic patterns as two separate tokens, one that opens a
 * capturing group and one that closes it, both outside bracket expressions.
 */
import { createCapturingGroupToken, createGroupCloseToken } from "../../families/groups/index.ts";
import {
  outsideCharClass,
  type SyntaxTemplate,
  type TokenizerDefinition,
  templateCursor,
  templateLiteral,
} from "../../frame/templates.ts";

/** Reads the "\(" and "\)" around a group of a basic pattern. */
export function breGroupTokenizer(): TokenizerDefinition {
  // The form describes a whole group, but its closing text is not consumed: the tokenizer takes
  // just "\(", and the "\)" later gets its own token.
  const syntax: SyntaxTemplate = {
    type: "group",
    kind: "capturing",
    template: [
      templateLiteral("\\("),
      templateCursor(),
      templateLiteral("\\)", { consume: false }),
    ],
  };
  return {
    syntax: [syntax],
    preflight: outsideCharClass,
    tokenizer(scanner) {
      if (scanner.matchString("\\(")) {
        return { syntax, isComplete: true, createToken: createCapturingGroupToken };
      }
      if (!scanner.matchString("\\)")) return undefined;
      return { syntax: undefined, isComplete: true, createToken: createGroupCloseToken };
    },
  };
}
