import { useState } from "react";
import { type Location, resolvePath, useLocation, useNavigate } from "react-router";
import { useRouteMatchWithHandle } from "../store/index.ts";
import { createLateComponent } from "../ui/index.ts";

const FullscreenLayer = createLateComponent(
  async () => (await import("./fullscreen-layer.tsx")).FullscreenLayer,
);

interface ShownRoute {
  match: NonNullable<ReturnType<typeof useRouteMatchWithHandle>>;
  location: Location;
}

/**
 * Shows what the present route has to show over the page, and nothing for a route without such
 * content. Closing it leads to the route's parent path.
 */
export function FullscreenRoute() {
  const match = useRouteMatchWithHandle("fullscreen");
  const location = useLocation();
  const navigate = useNavigate();

  // While the layer closes it still shows the route that the page has left.
  const [shown, setShown] = useState<ShownRoute | null>(null);
  if (match && (shown?.match !== match || shown.location !== location)) {
    setShown({ match, location });
  }

  const content = shown?.match.handle?.fullscreen;
  if (!shown || !content) return null;

  function leave({ pathname, search, hash }: Location): void {
    const parent = resolvePath("..", pathname);
    navigate(content?.preserveLocation ? { ...parent, search, hash } : parent);
  }

  return (
    <FullscreenLayer
      isWanted={match !== null}
      location={shown.location}
      title={content.title}
      headerActions={content.headerActions}
      className={content.className}
      onClose={() => leave(shown.location)}
      onClosed={() => setShown(null)}
    >
      {content.getElement(shown.match.params)}
    </FullscreenLayer>
  );
}
