import { readOdtText } from "./read-odt.ts";
import { serveDocumentLoads } from "./serve-document-loads.ts";

serveDocumentLoads(readOdtText);
