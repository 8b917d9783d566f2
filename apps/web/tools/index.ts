export {
  codeGeneratorTool,
  unitTestCodeGeneratorTool,
} from "./code-generator/code-generator-tools.ts";
export { CODE_LANGUAGES } from "./code-generator/code-language-names.ts";
export { formatRegexTool } from "./format-regex/format-regex-tool.tsx";
