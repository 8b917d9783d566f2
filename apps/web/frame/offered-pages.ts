import type { RouteId } from "@sievelab/schemas";
import { createContext } from "react";

/** The pages that the application has. Menus leave out what would lead to any other. */
export const OfferedPagesContext = createContext<ReadonlySet<RouteId>>(new Set());
