/*
 * Drives file insertion in a browser page, from picking, dropping or opening a tab with a file,
 * through questions and workers, to the resulting text. The helpers hand files over as bytes and
 * read the test strings back from the store. Loading goes on while a test runs, so results are
 * polled first and what depends on them is checked after. Whole lists are compared, which also
 * shows text that a failed, skipped or cancelled file should not have left.
 */
import { gzipSync } from "node:zlib";
import { createEditorPath, type EditorMode } from "@sievelab/shared";
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { openModulePage } from "../../../../tests/support/browser.ts";
import type { Settings } from "../../store/index.ts";
import { createDocx, createOdt, createPdf } from "./sample-files.fixture.ts";

interface SampleFile {
  name: string;
  content: string | Uint8Array;
}

/** Opens the editor in a tab of its own, with a file that the tab was opened with. */
async function openEditor(fileLoadingMode: Settings["fileLoadingMode"], imported?: string) {
  const page = await openModulePage();
  await page.evaluate(
    async ([fileLoadingMode, imported]) => {
      // This callback runs in the page: modules come from the paths it serves, and outer values
      // arrive only as arguments.
      const { startPage, newTab, settings } = await import("/apps/web/shell/start/page.fixture.ts");
      const url = URL.createObjectURL(new Blob([imported ?? ""]));
      await startPage("workspace", {
        ...newTab,
        preferences: { ...settings, fileLoadingMode },
        fileImport:
          imported === undefined ? null : { name: "a.log", type: "", size: imported.length, url },
      });
    },
    [fileLoadingMode, imported] as const,
  );
  // The question about the file can come first, and hides what is behind it from screen readers.
  await page.getByRole("textbox", { name: "Test String", includeHidden: true }).waitFor();
  return page;
}

function pick(page: Page, files: SampleFile[]) {
  // The type is left empty, so only name and content can tell what a file is.
  const toPayload = ({ name, content }: SampleFile) => ({
    name,
    mimeType: "",
    buffer: Buffer.from(content),
  });
  return page.locator("input[type=file]").setInputFiles(files.map(toPayload));
}

/** Drags files over the editor and drops them on one of the places that are shown then. */
async function drop(page: Page, target: string, files: SampleFile[]) {
  // A `DataTransfer` cannot leave the page, so only a handle to it is held here. The bytes cross
  // over as plain arrays of numbers and become files again inside.
  const dataTransfer = await page.evaluateHandle(
    (files) => {
      const transfer = new DataTransfer();
      for (const [name, bytes] of files) {
        transfer.items.add(new File([Uint8Array.from(bytes)], name));
      }
      return transfer;
    },
    files.map(({ name, content }) => [name, [...Buffer.from(content)]] as const),
  );
  // The drop targets exist only after a drag over the editor, so this event must come first. The
  // drop is then sent to the target's title and bubbles up to its handler.
  await page.locator(".cm-editor").last().dispatchEvent("dragover", { dataTransfer });
  await page.getByText(target).dispatchEvent("drop", { dataTransfer });
}

/** The workers that read files; the engine has one too. */
const listFileWorkers = (page: Page) =>
  page.workers().filter((worker) => !worker.url().includes("/engines/"));

/** The test strings by their names, with all that was typed. */
function readTestStrings(page: Page) {
  return page.evaluate(async () => {
    const { getFlushedState } = await import("/apps/web/store/index.ts");
    const { testStrings } = getFlushedState(window.desktopEditor!.store).regexEditor;
    return testStrings.map(({ name, value }) => [name, value]);
  });
}

/**
 * Names the predefined Shift-JIS encoding and embeds no font program. The text must therefore come
 * from the encoding: the codes 93FA, 967B and 8CEA are 日本語.
 */
const mincho = `/Subtype /Type0 /BaseFont /Mincho /Encoding /90ms-RKSJ-H /DescendantFonts [<<
  /Type /Font /Subtype /CIDFontType0 /BaseFont /Mincho /DW 1000
  /CIDSystemInfo << /Registry (Adobe) /Ordering (Japan1) /Supplement 2 >>
  /FontDescriptor << /Type /FontDescriptor /FontName /Mincho /Flags 4 /FontBBox [0 0 1000 1000]
  /ItalicAngle 0 /Ascent 800 /Descent -200 /CapHeight 700 /StemV 80 >> >>]`;

test("files become test strings, whatever they are, and broken ones are named", async () => {
  const page = await openEditor("automatic");
  const failures: string[] = [];
  // Must listen before the drop. Only messages that begin with the phrase count, and only their
  // first line is kept, which leaves out a stack trace.
  page.on("console", (message) => {
    const [start, failure] = message.text().split("Unable to load file ");
    if (start === "" && failure) failures.push(failure.split("\n")[0]!);
  });
  // Eleven files, of which seven load and four fail. `cut.gz` keeps 20 of 28 bytes: the header and
  // the compressed data are whole, but the 8 bytes of checks are gone, so its last four bytes do
  // not give the length 8.
  await drop(page, "Add test strings", [
    {
      name: "a.pdf",
      content: createPdf(["(Hello) Tj 60 0 Td (you) Tj T* (there) Tj", "", "(b) Tj"]),
    },
    { name: "japanese.pdf", content: createPdf(["<93FA967B8CEA> Tj"], { font: mincho }) },
    { name: "scan.pdf", content: createPdf(["", ""]) },
    { name: "broken.pdf", content: "%PDF-1.4" },
    {
      name: "a.docx",
      content: createDocx(`<w:p><w:r><w:t>a</w:t><w:tab/><w:t>b</w:t><w:br/><w:t>c</w:t></w:r></w:p>
        <w:p><w:r><w:t>d</w:t></w:r></w:p>`),
    },
    { name: "empty.docx", content: createDocx("<w:p/>") },
    { name: "a.odt", content: createOdt("<text:p>a</text:p><text:p>b</text:p>") },
    { name: "a.log.gz", content: gzipSync("unpacked") },
    { name: "cut.gz", content: gzipSync("unpacked").subarray(0, 20) },
    { name: "utf-16.txt", content: Buffer.from("\ufeffZoë", "utf16le") },
    { name: "picture", content: Uint8Array.of(0x89, 0, 0xff) },
  ]);
  // The empty second page of `a.pdf` still counts: two line breaks before it and two behind it
  // make four. `picture` gets one character per byte, and the byte order mark of `utf-16.txt` is
  // dropped. No unnamed empty string stays in front.
  await expect
    .poll(() => readTestStrings(page))
    .toEqual([
      ["a.pdf", "Hello you\nthere\n\n\n\nb"],
      ["japanese.pdf", "日本語"],
      ["a.docx", "a\tb\nc\nd"],
      ["a.odt", "a\nb"],
      ["a.log.gz", "unpacked"],
      ["utf-16.txt", "Zoë"],
      ["picture", "\x89\0ÿ"],
    ]);
  // Read once without polling, so the failures must be logged by the time the strings above are
  // complete.
  expect(failures).toEqual([
    "scan.pdf FileLoadError: no-text",
    "broken.pdf FileLoadError: invalid-file",
    "empty.docx FileLoadError: no-text",
    "cut.gz FileLoadError: invalid-file",
  ]);
  expect(listFileWorkers(page)).toEqual([]);
  expect(page.errors).toEqual([]);
});

test("the user says how a file is opened, and its password", async () => {
  const page = await openEditor("ask");
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  const password = page.getByLabel("Password for locked.pdf");
  await page.getByRole("textbox", { name: "Test String" }).fill("x");
  // The four files cover a wrong and then a right password, a skipped file, a choice made for all,
  // and a file that this choice covers.
  await pick(page, [
    { name: "locked.pdf", content: createPdf(["(open) Tj"], { password: "sesame" }) },
    { name: "skipped.pdf", content: createPdf(["(secret) Tj"], { password: "unknown" }) },
    { name: "b.txt", content: "é" },
    { name: "c.txt", content: "é" },
  ]);

  await page.getByText("How should “locked.pdf” be opened?").waitFor();
  await button("Extract Text").click();
  await password.fill("simsim");
  await password.press("Enter");
  await page.getByText("Incorrect password. Try again.").waitFor();
  await password.fill("sesame");
  await button("Continue").click();

  // The choice for the first file did not carry over, so the same type is asked about again.
  await page.getByText("How should “skipped.pdf” be opened?").waitFor();
  await button("Extract Text").click();
  await button("Skip file").click();

  await page.getByText("How should “b.txt” be opened?").waitFor();
  await page.getByText("Use this choice for all file types").click();
  await button("Open as Binary").click();
  // In UTF-8, é is the bytes C3 A9, which opened as binary become the two characters Ã©. Each text
  // starts on a line of its own behind the typed "x", and the skipped file leaves no empty line.
  await expect.poll(() => readTestStrings(page)).toEqual([[null, "x\nopen\nÃ©\nÃ©"]]);
  const sent = await page.evaluate(async () => {
    const { sent } = await import("/apps/web/shell/start/page.fixture.ts");
    return sent.filter(([name]) => name === "changePreference").map(([, change]) => change);
  });
  // Arrays must match in length too, so the preference is changed exactly once, though the choice
  // served two files.
  expect(sent).toMatchObject([{ payload: { fileLoadingMode: "binary" } }]);
  expect(page.errors).toEqual([]);
});

test("a file that a tab was opened with goes where it was meant to, and one can be cancelled", async () => {
  const page = await openEditor("ask", "from the shell");
  await page.getByText("How should “a.log” be opened?").waitFor();
  // Adds a second test string while the question is open; the file must still get a named one of
  // its own and fill neither.
  await page.evaluate(async () => {
    const { additionalTestStringAdded } = await import("/apps/web/store/index.ts");
    window.desktopEditor!.store.dispatch(additionalTestStringAdded());
  });
  await page.getByRole("button", { name: "Open as Text" }).click();
  const expected: (string | null)[][] = [
    [null, null],
    [null, null],
    ["a.log", "from the shell"],
  ];
  await expect.poll(() => readTestStrings(page)).toEqual(expected);
  // Typed without a click, so this also checks that the focus is in the regular expression once
  // the file is in.
  await page.keyboard.type("f.*m");
  expect(await page.getByRole("textbox", { name: "Regular Expression" }).innerText()).toBe("f.*m");

  // Another part of the page in the meantime takes nothing from a file.
  await page.getByRole("tab").first().click();
  await pick(page, [{ name: "away.log", content: "while away" }]);
  await page.getByText("How should “away.log” be opened?").waitFor();
  const goTo = (editorMode: EditorMode) =>
    page.evaluate(
      (path) => window.desktopEditor!.router.navigate(path),
      createEditorPath({ editorMode }),
    );
  // Leaving the editor hides the question without answering it; coming back shows it again, and
  // the file still reaches the string it was picked for.
  await goTo("unit-tests");
  await page.getByText("How should “away.log” be opened?").waitFor({ state: "detached" });
  await goTo("match");
  await page.getByRole("button", { name: "Open as Text" }).click();
  // Appending keeps the string unnamed, and no line break goes before the text because the string
  // was empty. The changed list also serves the last check.
  expected[0] = [null, "while away"];
  await expect.poll(() => readTestStrings(page)).toEqual(expected);

  await pick(page, [{ name: "b.log", content: "b" }]);
  await page.getByText("How should “b.log” be opened?").waitFor();
  await page.keyboard.press("Escape");
  await page.getByText("How should “b.log” be opened?").waitFor({ state: "detached" });
  // Takes seconds to unpack.
  await pick(page, [{ name: "c.gz", content: gzipSync(Buffer.alloc(100_000_000, "a\n")) }]);
  await page.getByRole("button", { name: "Extract Text" }).click();
  // Waits until unpacking has begun, so that closing interrupts running work.
  await page.getByText("Extracting Text...").waitFor();
  await page.getByRole("button", { name: "Close" }).click();
  // Closing must end the worker as well; only then is it checked that no text arrived.
  await expect.poll(() => listFileWorkers(page)).toEqual([]);
  expect(await readTestStrings(page)).toEqual(expected);
  expect(page.errors).toEqual([]);
});

test("any editor takes files at its end, picked from its placeholder or dropped", async () => {
  const page = await openModulePage();
  // The handle refers to the live array in the page, so each `jsonValue` call sees the texts added
  // since.
  const texts = await page.evaluateHandle(async () => {
    const { openPlainEditor } = await import("/apps/web/editor/files/files-page.fixture.tsx");
    const texts: string[] = [];
    openPlainEditor((text) => texts.push(text));
    return texts;
  });
  // Waiting starts before the click, or the event could pass unseen; it is awaited only
  // afterwards.
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "browse files" }).click();
  await (await chooser).setFiles([
    { name: "a", mimeType: "", buffer: Buffer.from("a") },
    { name: "b", mimeType: "", buffer: Buffer.from("b") },
  ]);
  // Two files picked together arrive as one change, hence a single entry. The later drop adds the
  // second entry, with a line break put before "c".
  await expect.poll(() => texts.jsonValue()).toEqual(["a\nb"]);
  await drop(page, "Append to input", [{ name: "c", content: "c" }]);
  await expect.poll(() => texts.jsonValue()).toEqual(["a\nb", "a\nb\nc"]);
  expect(page.errors).toEqual([]);
});
