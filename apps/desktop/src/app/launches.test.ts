import { expect, test } from "vitest";
import { getLaunchArguments } from "./launches.ts";

test.each<[string[], object[]]>([
  [["new-tab"], [{ type: "new-tab" }]],
  [
    ["--flag", "open-file", "-x", "open-workspace"],
    [{ type: "open-file" }, { type: "open-workspace" }],
  ],
  [["/tmp/notes.txt"], [{ type: "file", path: "/tmp/notes.txt" }]],
  [
    ["dates.SVLB", "logs/access.log"],
    [
      { type: "file", path: "/work/dates.SVLB" },
      { type: "file", path: "/work/logs/access.log" },
    ],
  ],
  [["file:///tmp/a%20b.svlb", "file://elsewhere/x"], [{ type: "file", path: "/tmp/a b.svlb" }]],
  [["sievelab://open?url=%2Fr%2Fabc123"], [{ type: "link", target: "/r/abc123" }]],
  [["sievelab://open?url="], [{ type: "link", target: "" }]],
  [["sievelab://open", "sievelab://other?url=x", "sievelab-beta://open?url=x"], []],
  [["sievelab://auth/more?code=1", "sievelab://user:secret@auth?code=1"], []],
  [["sievelab://["], []],
])("the arguments %j", (parameters, launches) => {
  expect(getLaunchArguments(["--first", "program", ...parameters], "/work", false)).toEqual(
    launches,
  );
  expect(getLaunchArguments(["program", "main.js", ...parameters], "/work", true)).toEqual(
    launches,
  );
});

test("the browser's answer to a sign-in keeps its parameters", () => {
  const [launch] = getLaunchArguments(["program", "sievelab://auth/?code=1&state=2"], "/", false);
  expect(launch).toMatchObject({ type: "sign-in" });
  expect(launch?.type === "sign-in" && launch.url.search).toBe("?code=1&state=2");
});
