export { useFullscreenContext } from "./fullscreen-context.ts";
export { FullscreenRoute } from "./fullscreen-route.tsx";
