/*
 * Builds the page sources on their own, without starting any tests.
 */
import { buildPageSources } from "./page-sources.ts";

await buildPageSources();
