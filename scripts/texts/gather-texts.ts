import { relative } from "node:path";
import { type Expression, type Node, type SourceFile, SyntaxKind } from "typescript/ast";
import {
  isBinaryExpression,
  isCallExpression,
  isExpression,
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
  const constants: Constant[] = [];
  for (const name of program.getSourceFileNames()) {
    const path = relative(root, name);
    const isOwn = /^(apps|packages|engines)\/.*(?<!\.d)\.tsx?$/.test(path);
    if (!isOwn || path.includes("node_modules") || notShown.test(path)) continue;
    const file = program.getSourceFile(name);
    if (file) gatherFromFile(file, path, checker, gathered, constants);
  }
  for (const { place, value } of constants) {
    if (!gathered.places.has(value)) gathered.unknown.push(place);
  }
  return gathered;
}

/** A text that comes out of a constant; where it is written, it may not look like one to translate. */
interface Constant {
  place: string;
  value: string;
}

function gatherFromFile(
  file: SourceFile,
  path: string,
  checker: Checker,
  { places, unknown }: GatheredTexts,
  constants: Constant[],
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
    const text = isExpression(node) ? readText(node) : null;
    if (isExpression(node) && text !== null) {
      if (text !== "" && isTextKey(checker.getContextualType(node))) {
        places.set(text, [...(places.get(text) ?? []), getPlace(node)]);
      }
      return;
    }
    if (isCallExpression(node)) {
      for (const argument of node.arguments) {
        if (readText(argument) !== null) continue;
        if (!isTextKey(checker.getContextualType(argument))) continue;
        const type = checker.getTypeAtLocation(argument);
        if (!type || isTextKey(type)) continue;
        const place = getPlace(argument);
        const values = listValues(type);
        if (values) for (const value of values) constants.push({ place, value });
        else unknown.push(place);
      }
    }
    node.forEachChild(visit);
  };
  visit(file);
}

/** Gives the text of a string that stands in the code, also in several pieces; null for anything else. */
function readText(node: Expression): string | null {
  if (isStringLiteralLikeNode(node)) return node.text;
  if (!isBinaryExpression(node) || node.operatorToken.kind !== SyntaxKind.PlusToken) return null;
  const [start, end] = [readText(node.left), readText(node.right)];
  return start === null || end === null ? null : start + end;
}

/** The strings that a value can be; null when it can be any. */
function listValues(type: Type): string[] | null {
  if (type.isStringLiteralType()) return [type.value];
  if (!type.isUnionType()) return null;
  const values = type.getTypes().map(listValues);
  return values.includes(null) ? null : values.flatMap((value) => value ?? []);
}

function isTextKey(type: Type | undefined): boolean {
  if (!type) return false;
  if (type.getAliasSymbol()?.name === "TextKey") return true;
  return type.isUnionType() && type.getTypes().some(isTextKey);
}
