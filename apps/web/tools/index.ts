export {
  codeGeneratorTool,
  unitTestCodeGeneratorTool,
} from "./code-generator/code-generator-tools.ts";
export { CODE_LANGUAGES } from "./code-generator/code-language-names.ts";
export { converterTool } from "./converter/converter-tool.ts";
export { FlavorConversionProvider } from "./converter/offer/flavor-conversion-provider.tsx";
export { formatRegexTool } from "./format-regex/format-regex-tool.tsx";
