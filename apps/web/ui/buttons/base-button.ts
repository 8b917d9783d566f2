/** Under every button, menu trigger and toggle; the base styles take the browser's look off it. */
export { Button as BaseButton } from "@base-ui/react/button";
