import type { ComponentType } from "react";

/** An icon that a component draws itself: those of `lucide-react`, or any with the same properties. */
export type IconComponent = ComponentType<{
  className?: string;
  viewBox?: string;
  strokeWidth?: number;
  "aria-hidden"?: boolean;
}>;
