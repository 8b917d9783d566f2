import { readDocxText } from "./read-docx.ts";
import { serveDocumentLoads } from "./serve-document-loads.ts";

serveDocumentLoads(readDocxText);
