import type { ComponentProps } from "react";
import { LazyPanel } from "../ui/index.ts";
import type { SubstitutionPanel as Panel } from "./substitution-panel.tsx";

const load = async () => (await import("./substitution-panel.tsx")).SubstitutionPanel;

/** What the pattern makes of the selected test string. */
export function SubstitutionPanel(props: ComponentProps<typeof Panel>) {
  return <LazyPanel load={load} componentProps={props} />;
}
