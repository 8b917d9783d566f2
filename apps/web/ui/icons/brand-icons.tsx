import type { CSSProperties } from "react";
import { joinClasses } from "../class-names.ts";
import styles from "./brand-icons.module.css";
import bluesky from "./brands/bluesky.svg?url";
import discord from "./brands/discord.svg?url";
import dotnet from "./brands/dotnet.svg?url";
import go from "./brands/go.svg?url";
import javascript from "./brands/javascript.svg?url";
import java from "./brands/openjdk.svg?url";
import python from "./brands/python.svg?url";
import rust from "./brands/rust.svg?url";
import x from "./brands/x.svg?url";
import type { IconComponent } from "./icon.ts";

/**
 * Makes an icon of a drawing, in the colour of the text around it. The drawing is fetched when the icon
 * is first shown: its outline would only make the scripts longer.
 */
function createBrandIcon(address: string): IconComponent {
  const style: CSSProperties & Record<"--drawing", string> = { "--drawing": `url("${address}")` };
  return ({ className }) => (
    <span className={joinClasses(styles.icon, className)} style={style} aria-hidden />
  );
}

/** The signs of languages and services, as the collection Simple Icons draws them. */
export const brandIcons = {
  bluesky: createBrandIcon(bluesky),
  discord: createBrandIcon(discord),
  dotnet: createBrandIcon(dotnet),
  golang: createBrandIcon(go),
  java: createBrandIcon(java),
  javascript: createBrandIcon(javascript),
  python: createBrandIcon(python),
  rust: createBrandIcon(rust),
  x: createBrandIcon(x),
};
