import { relative } from "node:path";
import type { Node, SourceFile } from "typescript/ast";
import {
  isCallExpression,
  isImportDeclaration,
  isPropertyAssignment,
  isStringLiteralLikeNode,
} from "typescript/ast/is";
import { API, type Checker, type Type } from "typescript/sync";
import { root } from "../run-step.mjs";

export interface GatheredTexts {
  /** Each English text with the places that use it, as `path:line`. */
  places: Map<string, string[]>;
  /** Places that translate a text of which nothing is known: it may be in no catalog. */
  unknown: string[];
}

/** Code that shows nothing to anybody. */
const notShown = /\.(test|fixture)\.tsx?$|\/bench\.ts$|\/test-support\/|^(tests|scripts)\//;

/** Finds all texts of the program that are translated: the strings that stand where a `TextKey` is wanted. */
export function gatherTexts(): GatheredTexts {
  using api = new API({ cwd: root });
  const snapshot = api.createSnapshot({ openProjects: [`${root}/tsconfig.json`] });
  const [project] = snapshot.getProjects();
  if (!project) throw new Error("The program's types cannot be read.");
  const { program, checker } = project;
  const gathered: GatheredTexts = { places: new Map(), unknown: [] };
  for (const name of program.getSourceFileNames()) {
    const path = relative(root, name);
    const isOwn = /^(apps|packages|engines)\/.*(?<!\.d)\.tsx?$/.test(path);
    if (!isOwn || path.includes("node_modules") || notShown.test(path)) continue;
    const file = program.getSourceFile(name);
    if (file) gatherFromFile(file, path, checker, gathered);
  }
  return gathered;
}

function gatherFromFile(
  file: SourceFile,
  path: string,
  checker: Checker,
  { places, unknown }: GatheredTexts,
): void {
  const getPlace = (node: Node) =>
    `${path}:${file.getLineAndCharacterOfPosition(node.getStart(file)).line + 1}`;
  const visit = (node: Node): void => {
    if (isImportDeclaration(node)) return;
    // The name of a property is no value, though it may look like one.
    if (isPropertyAssignment(node)) {
      visit(node.initializer);
      return;
    }
    if (isStringLiteralLikeNode(node)) {
      if (node.text !== "" && isTextKey(checker.getContextualType(node))) {
        places.set(node.text, [...(places.get(node.text) ?? []), getPlace(node)]);
      }
      return;
    }
    if (isCallExpression(node)) {
      for (const argument of node.arguments) {
        if (isStringLiteralLikeNode(argument)) continue;
        if (!isTextKey(checker.getContextualType(argument))) continue;
        const type = checker.typeToString(checker.getTypeAtLocation(argument));
        if (type === "string") unknown.push(getPlace(argument));
      }
    }
    node.forEachChild(visit);
  };
  visit(file);
}

function isTextKey(type: Type | undefined): boolean {
  if (!type) return false;
  if (type.getAliasSymbol()?.name === "TextKey") return true;
  return type.isUnionType() && type.getTypes().some(isTextKey);
}
