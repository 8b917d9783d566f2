/** The addresses of the files by which East Asian fonts number their characters. */
const addresses = import.meta.glob<string>("../../../../../node_modules/pdfjs-dist/cmaps/*.bcmap", {
  query: "?url",
  import: "default",
  eager: true,
});

const addressByName = new Map(
  Object.entries(addresses).map(([path, address]) => [
    path.slice(path.lastIndexOf("/") + 1),
    address,
  ]),
);

/** Gives the PDF reader the character maps that it asks for; fonts are only needed to draw. */
export class CharacterMaps {
  async fetch({ filename }: { filename: string }): Promise<Uint8Array> {
    const address = addressByName.get(filename);
    if (!address) throw new Error(`The file ${filename} is not part of the application.`);
    const response = await fetch(address);
    return new Uint8Array(await response.arrayBuffer());
  }
}
