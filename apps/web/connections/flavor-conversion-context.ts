import type { RegexFlavor } from "@sievelab/regex-parser";
import { createContext } from "react";

export interface FlavorConversionOffer {
  /** The flavour before the user's switch. */
  sourceFlavor: RegexFlavor;
  targetFlavor: RegexFlavor;
  /** Runs the conversion. */
  onConvert: () => void;
}

/** The offer to convert the pattern after a switch of flavours; null while there is none. */
export const FlavorConversionContext = createContext<FlavorConversionOffer | null>(null);
