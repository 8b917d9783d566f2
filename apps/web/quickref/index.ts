export { QuickrefSection } from "./quickref-section.tsx";
export { QuickrefSearchToggle } from "./search-toggle.tsx";
