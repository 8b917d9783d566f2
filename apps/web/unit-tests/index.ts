export { evaluateUnitTest, type UnitTestVerdict } from "./running/evaluate-unit-test.ts";
export { runUnitTest, type TestedRegex } from "./running/run-unit-test.ts";
