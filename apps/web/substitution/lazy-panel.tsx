import { createLazyPanel } from "../ui/index.ts";

/** What the pattern makes of the selected test string. */
export const SubstitutionPanel = createLazyPanel(
  async () => (await import("./substitution-panel.tsx")).SubstitutionPanel,
);
