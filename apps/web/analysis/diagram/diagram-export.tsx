/*
 * Saves the diagram on the page as an SVG or PNG file that stands on its own. The menu passes the
 * drawn group to `saveDiagram`, which fixes the size, has a copy built with styles and font
 * written into it, and turns that into text. For a PNG this SVG is then loaded as an image and
 * painted on a canvas. The group must still be in the page while it is copied, because its styles
 * are read from there.
 */
import { Menu } from "@base-ui/react/menu";
import codeFontUrl from "@fontsource-variable/source-code-pro/files/source-code-pro-latin-wght-normal.woff2?url";
import { t } from "@sievelab/translations";
import { Download } from "lucide-react";
import { type RefObject, useState } from "react";
import { showToast } from "../../page/index.ts";
import { downloadBlob, IconButton, MenuItem, MenuPopup } from "../../ui/index.ts";

/**
 * Also serves as the extension of the saved file.
 */
type ExportFormat = "svg" | "png";

/**
 * Kept apart from the list below because their values go through the colour writer.
 */
const COLOR_PROPERTIES = ["fill", "stroke"];

/** What else the style sheets give a drawn element, written into the file. */
const EXPORT_STYLE_PROPERTIES = [
  "fill-opacity",
  "stroke-width",
  "stroke-opacity",
  "stroke-dasharray",
  "stroke-linecap",
  "stroke-linejoin",
  "font-family",
  "font-size",
  "font-weight",
  "font-style",
  "text-anchor",
  "white-space",
  "opacity",
];

const LONGEST_SIDE = 65_535;
const MOST_PIXELS = 32_000_000;

/**
 * Makes a function that writes a colour as every program reads it; browsers have notations of their own.
 * Nothing in a drawing is half transparent.
 */
function createColorWriter(): (color: string) => string {
  // One pixel is enough: the colour is painted and read back as numbers, whatever notation it came
  // in.
  const canvas = new OffscreenCanvas(1, 1).getContext("2d", { willReadFrequently: true })!;
  return (color) => {
    if (color === "none") return color;
    // Without clearing, a transparent colour would leave the last one in the pixel and be taken
    // for it.
    canvas.clearRect(0, 0, 1, 1);
    canvas.fillStyle = color;
    canvas.fillRect(0, 0, 1, 1);
    const [red, green, blue, alpha] = canvas.getImageData(0, 0, 1, 1).data;
    if (alpha === 0) return "none";
    return `rgb(${red}, ${green}, ${blue})`;
  };
}

/** A copy of the drawing that needs neither the page's styles nor its fonts. */
export async function buildExportSvg(
  group: SVGGElement,
  width: number,
  height: number,
): Promise<SVGSVGElement> {
  const svg = document.createElementNS("http://www.w3.org/2000/svg", "svg");
  // The view box stays in the units of the drawing. Whoever sets another width and height scales
  // the picture without touching the shapes.
  svg.setAttribute("viewBox", `0 0 ${width} ${height}`);
  // Some programs know no other way to keep blanks in a row.
  svg.setAttribute("xml:space", "preserve");
  const writeColor = createColorWriter();
  const background = getComputedStyle(group).getPropertyValue("--diagram-background").trim();
  // Setting the markup replaces all content, so it has to come before the font and the copy are
  // added. Being first, the background lies beneath the drawing.
  svg.innerHTML = `<rect width="${width}" height="${height}" fill="${writeColor(background)}"/>`;
  const copy = group.cloneNode(true) as SVGGElement;
  // Both lists are in document order, so the same index means the same element. Nothing may be
  // added to the copy or taken from it before the loop is done.
  const copies = [copy, ...copy.querySelectorAll<SVGElement>("*")];
  [group, ...group.querySelectorAll<SVGElement>("*")].forEach((drawn, index) => {
    const target = copies[index]!;
    // Read from the drawn element, since the copy is not in the document and has no computed
    // style.
    const style = getComputedStyle(drawn);
    for (const name of COLOR_PROPERTIES) {
      target.style.setProperty(name, writeColor(style.getPropertyValue(name)));
    }
    for (const name of EXPORT_STYLE_PROPERTIES) {
      const value = style.getPropertyValue(name);
      if (value) target.style.setProperty(name, value);
    }
    // The styles are now inline, and the class names mean nothing outside the page.
    target.removeAttribute("class");
    target.removeAttribute("data-diagram-id");
    // Another font, for signs that ours lacks, must not reach out of its box.
    if (drawn instanceof SVGTextElement) {
      // Holds each text to the width it has on the page.
      target.setAttribute("textLength", String(drawn.getComputedTextLength()));
    }
  });
  // An image loads nothing from outside, so the font lies within it.
  const font = document.createElementNS(svg.namespaceURI, "style");
  // The family name must be the one in the copied `font-family` values, or the embedded font is
  // not used.
  font.textContent = `@font-face { font-family: "Source Code Pro Variable"; font-weight: 200 900; src: url(${await readAsDataUrl(codeFontUrl)}) }`;
  svg.append(font, copy);
  return svg;
}

async function readAsDataUrl(url: string): Promise<string> {
  const bytes = new Uint8Array(await (await fetch(url)).arrayBuffer());
  // `btoa` takes one character for each byte, with codes up to 255: the bytes 77, 97, 110 become
  // `Man` and then `TWFu`.
  const text = Array.from(bytes, (byte) => String.fromCharCode(byte)).join("");
  return `data:font/woff2;base64,${btoa(text)}`;
}

/** A PNG is twice as fine, unless that would be more than a canvas can hold. */
export function exportPixelSize(width: number, height: number, format: ExportFormat) {
  if (format === "svg") return { width, height };
  // The scale at which the area reaches the limit. A drawing of 1000 by 500 could grow eightfold
  // and gets the full 2; one of 4000 by 4000 gets about 1.414 and becomes 5656 by 5656.
  const most = Math.sqrt(MOST_PIXELS / (width * height));
  const scale = Math.min(2, LONGEST_SIDE / width, LONGEST_SIDE / height, most);
  // Rounding down keeps within the limits, and a very thin drawing still gets one pixel.
  const toPixels = (length: number) => Math.max(1, Math.floor(length * scale));
  return { width: toPixels(width), height: toPixels(height) };
}

async function rasterizeToPng(svg: Blob, { width, height }: { width: number; height: number }) {
  const url = URL.createObjectURL(svg);
  try {
    const image = new Image();
    image.src = url;
    // Before it is decoded, the image would paint nothing.
    await image.decode();
    const canvas = new OffscreenCanvas(width, height);
    canvas.getContext("2d")!.drawImage(image, 0, 0, width, height);
    return await canvas.convertToBlob({ type: "image/png" });
  } finally {
    // Released after a failure too, since the URL would otherwise keep the blob in memory.
    URL.revokeObjectURL(url);
  }
}

export async function saveDiagram(group: SVGGElement, format: ExportFormat): Promise<Blob> {
  // The group must lie within an svg element, whose width and height attributes give the drawn
  // size.
  const { width, height } = group.ownerSVGElement!;
  const drawn = { width: width.baseVal.value, height: height.baseVal.value };
  const size = exportPixelSize(drawn.width, drawn.height, format);
  const svg = await buildExportSvg(group, drawn.width, drawn.height);
  // Set after the copy is built with the drawn size, so that the view box scales the drawing to
  // the pixels of the PNG.
  svg.setAttribute("width", String(size.width));
  svg.setAttribute("height", String(size.height));
  // Written as XML, which an image needs in order to load it as SVG.
  const text = new XMLSerializer().serializeToString(svg);
  const blob = new Blob([text], { type: "image/svg+xml" });
  return format === "svg" ? blob : rasterizeToPng(blob, size);
}

export function DiagramSaveMenu({ drawing }: { drawing: RefObject<SVGGElement | null> }) {
  const [isSaving, setIsSaving] = useState(false);
  async function save(format: ExportFormat) {
    // Without a drawing on the page, the choice does nothing.
    if (!drawing.current) return;
    setIsSaving(true);
    try {
      downloadBlob(await saveDiagram(drawing.current, format), `regex-diagram.${format}`);
    } catch {
      showToast(t("Unable to save the diagram. Please try again."), { type: "error" });
    } finally {
      // Runs after a failure as well, so that the button does not go on loading.
      setIsSaving(false);
    }
  }
  return (
    <Menu.Root>
      <Menu.Trigger
        render={
          <IconButton
            variant="ghost"
            icon={Download}
            tooltip={t("Save diagram")}
            loading={isSaving}
          />
        }
      />
      <MenuPopup side="top" align="start">
        <MenuItem onClick={() => save("svg")}>{t("Save as SVG")}</MenuItem>
        <MenuItem onClick={() => save("png")}>{t("Save as PNG")}</MenuItem>
      </MenuPopup>
    </Menu.Root>
  );
}
