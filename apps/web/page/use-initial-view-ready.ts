import { useEffect, useRef } from "react";
import { useMatches, useNavigation, useRevalidator } from "react-router";
import { appEvents } from "./app-events.ts";

/** Tells the page once that its first route has loaded. For the frame around all routes. */
export function useInitialViewReady(): void {
  const navigation = useNavigation();
  const revalidator = useRevalidator();
  const hasRoute = useMatches().length > 0;
  const isReady = navigation.state === "idle" && revalidator.state === "idle" && hasRoute;
  const wasTold = useRef(false);
  useEffect(() => {
    if (!isReady || wasTold.current) return;
    wasTold.current = true;
    appEvents.emit("initialView:ready");
  }, [isReady]);
}
