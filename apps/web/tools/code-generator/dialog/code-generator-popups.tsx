/*
 * Two popups turn the state of the editor into a request for the code dialog, one for a program
 * and one for a file of unit tests. Each reads the store, builds a memoized `input` and wraps it
 * in a record that names the mode. The memo matters because the dialog generates the code again
 * whenever `input` is another object.
 */
import { t } from "@sievelab/translations";
import { useMemo } from "react";
import { useAppSelector, useEditorRoute } from "../../../store/index.ts";
import { getDefaultCodeLanguage } from "../code-language-names.ts";
import { CodeGeneratorDialog } from "./code-generator-dialog.tsx";

/** Writes a program that runs the editor's pattern over its test strings. */
export function RegexCodeGeneratorPopup() {
  const { regex, flags, delimiter, flavor, substString, testStrings } = useAppSelector(
    ({ regexEditor }) => regexEditor,
  );
  // An empty setting falls through the `||` below to a default that depends on the flavor and on
  // the mode.
  const chosenLanguage = useAppSelector(({ settings }) => settings.defaultCodeGenLanguage);
  const isSubstituting = useEditorRoute().editorMode === "substitution";
  // Disabled strings are dropped, yet numbers count them: of three unnamed strings with the second
  // disabled, "Input 1" and "Input 3" remain.
  const input = useMemo(
    () => ({
      ...{ regex, flags, delimiter, flavor, substString, isSubstituting },
      isGlobal: flags.includes("g"),
      testStrings: testStrings.flatMap(({ name, value, disabled }, index) =>
        disabled ? [] : [{ name: name || t("Input {1}", index + 1), value: value ?? "" }],
      ),
    }),
    [regex, flags, delimiter, flavor, substString, isSubstituting, testStrings],
  );
  return (
    <CodeGeneratorDialog
      title={t("Code Generator")}
      request={{ mode: "regex", input }}
      defaultLanguage={
        chosenLanguage || getDefaultCodeLanguage(flavor, isSubstituting ? "substitution" : "regex")
      }
    />
  );
}

/** Writes the editor's unit tests for the test framework of a language. */
export function UnitTestCodeGeneratorPopup() {
  const { regex, flags, delimiter, flavor } = useAppSelector(({ regexEditor }) => regexEditor);
  const tests = useAppSelector(({ unitTests }) => unitTests.tests);
  const chosenLanguage = useAppSelector(({ settings }) => settings.defaultCodeGenLanguage);
  const input = useMemo(
    () => ({ regex, flags, delimiter, flavor, tests }),
    [regex, flags, delimiter, flavor, tests],
  );
  return (
    <CodeGeneratorDialog
      title={t("Unit Test Code Generator")}
      request={{ mode: "unitTests", input }}
      defaultLanguage={chosenLanguage || getDefaultCodeLanguage(flavor, "unitTests")}
    />
  );
}
