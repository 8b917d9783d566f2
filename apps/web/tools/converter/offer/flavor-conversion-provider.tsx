/*
 * Keeps the current offer in state and passes it down by context, while a component loaded after
 * the first view watches for switches and sets it. Children are drawn at once and do not wait for
 * that component.
 */
import { type ReactNode, useState } from "react";
import { FlavorConversionContext, type FlavorConversionOffer } from "../../../connections/index.ts";
import { firstView } from "../../../page/index.ts";
import { useEditorRoute } from "../../../store/index.ts";
import { createLateComponent, loadAfter } from "../../../ui/index.ts";

const FlavorConversionOffers = createLateComponent(
  loadAfter(
    firstView,
    async () => (await import("./flavor-conversion-offers.tsx")).FlavorConversionOffers,
  ),
  { failure: null },
);

/** Offers to convert the pattern when the user switches its flavour, and tells the panels within. */
export function FlavorConversionProvider({ children }: { children: ReactNode }) {
  const { editorMode, hiddenEditorCapabilities = [] } = useEditorRoute();
  // React keeps setOffer the same between renders, as onOfferChange requires; a new function would
  // restart the effect and end the offer.
  const [offer, setOffer] = useState<FlavorConversionOffer | null>(null);
  return (
    <FlavorConversionContext value={offer}>
      {children}
      {!hiddenEditorCapabilities.includes("regex-converter") && (
        <FlavorConversionOffers key={editorMode} editorMode={editorMode} onOfferChange={setOffer} />
      )}
    </FlavorConversionContext>
  );
}
