import { setJavaScriptFeatureFlags, setUnavailableFlags } from "./flavor-registry.ts";

/** Whether the browser's own engine takes the pattern and finds it in the text. */
function supports(pattern: string, flags: string, text: string): boolean {
  try {
    return new RegExp(pattern, flags).test(text);
  } catch {
    return false;
  }
}

/** A host that ignores where the last match ended finds more than the first letter. */
function hasStickyMatches(): boolean {
  try {
    return "aaa".match(/^a/gy)?.length === 1;
  } catch {
    return false;
  }
}

/** Tells the JavaScript flavour what this browser can run. Must happen before anything is parsed. */
export function probeJavaScriptEngine(): void {
  setJavaScriptFeatureFlags({
    lookbehind: supports("(?<=test)regex", "", "testregex"),
    namedGroups: supports("(?<name>test)", "", "test"),
    unicodeProperties: supports("\\p{Letter}", "u", "test"),
    duplicateNamedSubpatterns: supports("(?<name>a)|(?<name>b)", "", "b"),
    modifierGroups: supports("(?ims:a)", "", "A"),
  });
  const unavailable = ["u", "v", "s", "d"].filter((flag) => !supports("", flag, ""));
  if (!hasStickyMatches()) unavailable.push("y");
  setUnavailableFlags("javascript", unavailable);
}
