import { readGzipText } from "./read-gzip.ts";
import { serveDocumentLoads } from "./serve-document-loads.ts";

serveDocumentLoads(readGzipText);
