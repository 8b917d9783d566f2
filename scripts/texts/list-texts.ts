// `npm run texts`: what the catalogs lack; with the name of one, its missing texts and where they stand.
// It fails while a text is missing, and a release with it.
import { checkCatalog, readCatalogs } from "./check-catalog.ts";
import { gatherTexts } from "./gather-texts.ts";

const { places, unknown } = gatherTexts();
const [wanted] = process.argv.slice(2);
const catalogs = readCatalogs();

if (wanted) {
  const catalog = catalogs.get(`${wanted.replace(/\.json$/, "")}.json`);
  if (!catalog) throw new Error(`There is no catalog ${wanted}; there are ${[...catalogs.keys()]}`);
  for (const text of checkCatalog(catalog, places.keys()).missing) {
    console.log(`${JSON.stringify(text)}\n  ${places.get(text)?.join("\n  ")}`);
  }
} else {
  console.log(`${places.size} texts`);
  for (const place of unknown) console.log(`Nobody knows which text is translated at ${place}`);
  for (const [file, catalog] of catalogs) {
    const { missing, unused, faults } = checkCatalog(catalog, places.keys());
    const counts = `${missing.length} missing, ${unused.length} unused, ${faults.length} faulty`;
    console.log(`${file}: ${counts}`);
    for (const fault of faults) console.log(`  ${fault}`);
    if (missing.length > 0) process.exitCode = 1;
  }
}
