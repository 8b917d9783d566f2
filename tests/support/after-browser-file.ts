/*
 * Closes what a test file opened in the browser, after its last test.
 */
import { afterAll } from "vitest";
import { closePages } from "./browser.ts";

afterAll(closePages);
