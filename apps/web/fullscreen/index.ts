export { FullscreenRoute } from "./fullscreen-route.tsx";
