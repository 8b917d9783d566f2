import { type ReactNode, Suspense, useState } from "react";
import { FlavorConversionContext, type FlavorConversionOffer } from "../../../connections/index.ts";
import { firstView } from "../../../page/index.ts";
import { useEditorRoute } from "../../../store/index.ts";
import { useLazyComponent } from "../../../ui/index.ts";

const loadOffers = async () => {
  await firstView;
  return (await import("./flavor-conversion-offers.tsx")).FlavorConversionOffers;
};

/** Offers to convert the pattern when the user switches its flavour, and tells the panels within. */
export function FlavorConversionProvider({ children }: { children: ReactNode }) {
  const { editorMode, hiddenEditorCapabilities = [] } = useEditorRoute();
  const [offer, setOffer] = useState<FlavorConversionOffer | null>(null);
  const { LazyComponent: FlavorConversionOffers } = useLazyComponent(loadOffers);
  return (
    <FlavorConversionContext value={offer}>
      {children}
      {!hiddenEditorCapabilities.includes("regex-converter") && (
        <Suspense>
          <FlavorConversionOffers
            key={editorMode}
            editorMode={editorMode}
            onOfferChange={setOffer}
          />
        </Suspense>
      )}
    </FlavorConversionContext>
  );
}
