/*
 * Serves substitution requests with the Java engine, started by `main` and with the same error
 * answers as the match worker.
 */
import { main } from "../../../../engines/java/index.ts";
import { serveSubstitutions } from "../serve-engine.ts";
import { classifyJavaError } from "./java-errors.ts";
import { substitute } from "./substitute.ts";

main();
serveSubstitutions(substitute, classifyJavaError);
