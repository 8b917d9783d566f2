import { createProfile, startApplication } from "../../tests/support/application.ts";

const STARTS = 3;

/** The very first start has no tab to restore, and must not take much longer for that. */
export async function bench() {
  const first: number[] = [];
  const later: number[] = [];
  for (let start = 0; start < STARTS; start++) {
    const profile = createProfile();
    first.push(await measureStart(profile.folder));
    later.push(await measureStart(profile.folder));
    profile.remove();
  }
  const [firstTime, laterTime] = [Math.min(...first), Math.min(...later)];
  return [
    {
      name: "first tab of the very first start, of a later one",
      ratio: firstTime / laterTime,
      note: `${Math.round(firstTime)} ms, ${Math.round(laterTime)} ms`,
    },
  ];
}

async function measureStart(folder: string): Promise<number> {
  const begin = performance.now();
  const application = await startApplication(folder);
  const time = performance.now() - begin;
  await application.quit();
  return time;
}
