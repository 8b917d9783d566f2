export { collatingElementTokenizer } from "./collating-elements.ts";
export {
  bracedOctalEscapeTokenizer,
  graphemeClusterTokenizer,
  posixWordBoundaryTokenizer,
} from "./pcre2-escapes.ts";
export { pythonStyleBackreferenceTokenizer } from "./pcre2-references.ts";
