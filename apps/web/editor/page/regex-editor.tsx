import { parseRegex } from "@sievelab/regex-parser";
import { t } from "@sievelab/translations";
import { useCallback, useState } from "react";
import {
  testStringChanged,
  useAppDispatch,
  useAppSelector,
  useAppStore,
  useRegexInputParser,
} from "../../state/index.ts";
import { TextEditor } from "../text-editor/index.ts";
import styles from "./editor-page.module.css";

/** The page of the four regex modes. */
export function RegexEditor() {
  const dispatch = useAppDispatch();
  const regexEditor = useAppSelector((state) => state.regexEditor);
  const { parserOptions, onChange } = useRegexInputParser(regexEditor);
  const [initial] = useState(useAppStore().getState().regexEditor);
  const parse = useCallback(
    (regex: string) => onChange(parseRegex(regex, parserOptions), parserOptions),
    [onChange, parserOptions],
  );
  const changeTestString = useCallback(
    (value: string) => {
      dispatch(testStringChanged({ value }));
    },
    [dispatch],
  );
  return (
    <>
      <h2 className={styles.heading}>{t("Regular Expression")}</h2>
      <TextEditor
        ariaLabel={t("Regular Expression")}
        defaultValue={initial.regex}
        onChange={parse}
        autoFocus
      />
      <h2 className={styles.heading}>{t("Test String")}</h2>
      <TextEditor
        ariaLabel={t("Test String")}
        defaultValue={initial.testStrings[0]?.value ?? ""}
        onChange={changeTestString}
      />
    </>
  );
}
