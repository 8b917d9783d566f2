import { useEffect, useState } from "react";
import { type Location, resolvePath, useLocation, useNavigate } from "react-router";
import { useRouteMatchWithHandle } from "../store/index.ts";
import { FullscreenLayer } from "./fullscreen-layer.tsx";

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
  const isMatched = match !== null;

  // While the layer closes it still shows the route that the page has left.
  const [shown, setShown] = useState<ShownRoute | null>(null);
  if (match && (shown?.match !== match || shown.location !== location)) {
    setShown({ match, location });
  }

  // It is drawn closed first: only what opens afterwards slides in.
  const [isOpen, setIsOpen] = useState(false);
  useEffect(() => setIsOpen(isMatched), [isMatched]);

  const content = shown?.match.handle?.fullscreen;
  if (!shown || !content) return null;

  function leave({ pathname, search, hash }: Location): void {
    const parent = resolvePath("..", pathname);
    navigate(content?.preserveLocation ? { ...parent, search, hash } : parent);
  }

  return (
    <FullscreenLayer
      isOpen={isOpen}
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
