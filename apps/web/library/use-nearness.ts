import { useEffect, useRef } from "react";

/** How far beneath what is in sight counts as near. */
const REACH = "200px";

/** Calls back when an element comes near the part of its container that is in sight. */
export function useNearness(isWatching: boolean, onNear: () => void) {
  const container = useRef<HTMLDivElement>(null);
  const target = useRef<HTMLDivElement>(null);
  const handleNear = useRef(onNear);
  handleNear.current = onNear;
  useEffect(() => {
    if (!isWatching || !target.current) return;
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (entry?.isIntersecting) handleNear.current();
      },
      { root: container.current, rootMargin: `${REACH} 0px` },
    );
    observer.observe(target.current);
    return () => observer.disconnect();
  }, [isWatching]);
  return { container, target };
}
