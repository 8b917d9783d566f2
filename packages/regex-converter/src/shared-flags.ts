import type { RegexFlavor } from "@sievelab/regex-parser";

interface FlagRow {
  /** Flags that mean the same wherever another flavour lists them too. */
  shared: string;
  /** Flags whose behaviour no other flavour has. */
  unsupported?: string;
  /** Flags that are not carried over, but expressed by the tokens. */
  lowered?: string;
}

export const flagTable: Record<RegexFlavor, FlagRow> = {
  pcre: { shared: "gimsxuUDAJ" },
  pcre2: { shared: "gimsxuUDAJn", lowered: "r" },
  javascript: { shared: "gimsu", unsupported: "dy" },
  python: { shared: "gimsxu", lowered: "a" },
  golang: { shared: "gimsU" },
  java: { shared: "gimsx" },
  dotnet: { shared: "gimsxn", unsupported: "NR" },
  rust: { shared: "gimsxuU" },
  posix_ere: { shared: "gims" },
  posix_bre: { shared: "gims" },
};

/** Whether a flag of the source means the same in the target. */
export function isFlagShared(flag: string, source: RegexFlavor, target: RegexFlavor): boolean {
  return (
    source === target ||
    (flagTable[source].shared.includes(flag) && flagTable[target].shared.includes(flag))
  );
}
