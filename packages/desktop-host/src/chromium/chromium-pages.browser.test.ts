/*
 * Runs the desktop host in a browser and checks it from three sides: the shell's objects such as
 * `messages` and `permissions`, scripts evaluated inside a view's frame, and real keys and clicks
 * sent through `tests.page`, which holds the window. The tests share one host and the views `a`
 * and `b`, so documents, local storage, history and permission rules carry over, and a test that
 * needs a certain document loads it first. What a page gets is set in `tests.files` or
 * `tests.answer`, the latter put back to null by each test that sets it. Effects that cross
 * processes are polled for, not read once. The order matters at the end, where the crash test must
 * stay last.
 */
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { MessageSender, PageEvents } from "../desktop-host.ts";
import { ChromiumPage } from "./chromium-page.ts";
import { plainKey } from "./in-page/held-keys.ts";
import { startTestHost, type TestHost, type TestView } from "./test-support/test-host.ts";

let tests: TestHost;
let a: TestView;
let b: TestView;

beforeAll(async () => {
  tests = await startTestHost();
  a = await tests.openView();
  b = await tests.openView();
});
// The arrow hands back what `stop` returns, so a promise from it is waited for before the run
// ends.
afterAll(() => tests.stop());

/**
 * The script moves the focus on to the field whenever the window gets it. Keys that were waiting
 * for the page thus find a field at once, without a test having to focus one after they are let
 * go.
 */
const fieldPage = "<input><script>onfocus = () => document.querySelector('input').focus()</script>";

/** Collects one kind of event of a page. */
function collect<Name extends keyof PageEvents>(
  { view }: TestView,
  name: Name,
): PageEvents[Name][] {
  // The array is returned empty and filled later, so a caller keeps it and polls it. Call this
  // before the action that causes the events, as earlier ones are not in it. The listener is not
  // taken off again.
  const events: PageEvents[Name][] = [];
  view.page.on(name, (event) => events.push(event));
  return events;
}

test("pages ask, send, hear and stand still for an answer, each in its own name", async () => {
  const { messages } = tests.host;
  const senders: MessageSender[] = [];
  messages.handleRequest("add", (_sender, x, y) => Number(x) + Number(y));
  // The page must see the rejection with its message unchanged: `String` of what it catches gives
  // "Error: Not today.", with nothing put in front by the passage between the processes.
  messages.handleRequest("fail", () => Promise.reject(new Error("Not today.")));
  // The page reads this answer without awaiting it, so the array has to be there when
  // `sendSynchronous` returns. A promise in its place would fail the comparison.
  messages.handleSynchronous("who", (sender) => [sender.address, sender.isMainFrame]);
  messages.onMessage("note", (sender) => senders.push(sender));

  expect(
    await a.frame.evaluate(async () => [
      await desktopRuntime.request("add", 2, 3),
      await desktopRuntime.request("fail").catch(String),
      desktopRuntime.sendSynchronous("who"),
    ]),
  ).toEqual([5, "Error: Not today.", ["svlb://editor/", true]]);

  // Sent from `b` after `a` has done all the asking, so that a sender mixed up between the views
  // would show. Sending gives the page no answer to wait for, hence the poll, and `?.` covers the
  // time before the note arrives.
  await b.frame.evaluate(() => desktopRuntime.send("note"));
  await expect.poll(() => senders[0]?.page).toBe(b.view.page);

  // Not awaited here, because the promise settles when the news arrives, and that is sent further
  // down.
  const heard = a.frame.evaluate(
    () => new Promise((resolve) => desktopRuntime.listen("news", resolve)),
  );
  // A round trip through the same frame: once it is back, the evaluation before it has run and the
  // listener stands. Without it the news could be sent before anyone listens, and `heard` would
  // never settle.
  await a.frame.evaluate(() => 0);
  // One letter outside ASCII and the line separator U+2028, which JSON allows bare in strings but
  // older JavaScript source did not. Both must come through unchanged.
  a.view.page.send("news", { text: "é\u2028" });
  expect(await heard).toEqual({ text: "é\u2028" });
});

test("nobody but the page's own document can speak for it", async () => {
  expect(
    await a.frame.evaluate(async () => {
      // A frame without an address has the origin of its parent, so its globals can be read from
      // here. That makes "undefined" mean that the names are absent, and not that access was
      // refused.
      const inner = document.body.appendChild(document.createElement("iframe"));
      const globals = inner.contentWindow as unknown as Record<string, unknown>;
      // Tells the outcomes apart by text: the type of the result when the action succeeds, the
      // name of the error when it throws. Access that was granted would therefore show as
      // "undefined" or "object" in place of "SecurityError".
      const attempt = (action: () => unknown) => {
        try {
          return typeof action();
        } catch (error) {
          return (error as Error).name;
        }
      };
      // Gives the status as a number when an answer comes, and the error as text when none can be
      // read. The two calls below differ in just this: the page's own address answers 403, the
      // other origin fails in the fetch itself.
      const post = (address: string) =>
        fetch(address, { method: "POST", body: "{}" }).then(({ status }) => status, String);
      return [
        [typeof globals.desktopRuntime, typeof globals.sendToHost],
        attempt(() => (top![1] as unknown as Record<string, unknown>).desktopRuntime),
        await post("/.host/synchronous"),
        await post("http://view-2.localhost/.host/synchronous"),
      ];
    }),
  ).toEqual([["undefined", "undefined"], "SecurityError", 403, "TypeError: Failed to fetch"]);
});

test("all views share one local storage and hear of each other's changes", async () => {
  // The promise settles with the first event and ignores later ones. Of the four changes made
  // below it therefore reports the first, `theme` going from null to "dark".
  const event = b.frame.evaluate(
    () =>
      new Promise((resolve) =>
        addEventListener("storage", ({ key, oldValue, newValue, storageArea }) =>
          resolve([key, oldValue, newValue, storageArea === localStorage]),
        ),
      ),
  );
  // Makes sure that the listener in `b` stands before `a` writes.
  await b.frame.evaluate(() => 0);
  expect(
    await a.frame.evaluate(() => {
      // Goes through the method as well as plain properties. The number 3 is stored as "3";
      // `theme` is deleted and set again, so it comes after `size` in the keys. The length of 2
      // also means that no earlier test may leave an entry behind.
      localStorage.setItem("theme", "dark");
      localStorage.size = 3;
      delete localStorage.theme;
      localStorage.theme = "light";
      return [
        localStorage.theme,
        localStorage.getItem("size"),
        Object.keys(localStorage),
        localStorage.length,
      ];
    }),
  ).toEqual(["light", "3", ["size", "theme"], 2]);
  expect(await event).toEqual(["theme", null, "dark", true]);
  // A view opened after the changes has heard no event, so it must find the two entries in the
  // storage itself.
  const { frame, view } = await tests.openView();
  expect(await frame.evaluate(() => ({ ...localStorage }))).toEqual({ theme: "light", size: "3" });
  view.page.close();
});

test("each view has a history of its own, also over full loads", async () => {
  const { page } = a.view;
  // Reads the state along with the address, since two entries can be told apart by it: entries
  // made by a hash or a full load have the state null.
  const path = () => a.frame.evaluate(() => [location.pathname + location.hash, history.state]);
  // The check below that nothing lies before "/zero" depends on this. The entry that is left is
  // then replaced, not added to, by `replaceState`.
  page.clearHistory();
  await b.frame.evaluate(() => history.pushState(null, "", "/other"));
  // Leaves three entries: "/zero" with step 0, "/one" with step 1, and "/one#part" with the state
  // null. The full load further down adds "/loaded" as the fourth.
  await a.frame.evaluate(() => {
    history.replaceState({ step: 0 }, "", "/zero");
    history.pushState({ step: 1 }, "", "/one");
    location.hash = "part";
  });
  // The host has to have heard of the changes made in the page before the load adds to them.
  await expect.poll(() => page.address).toBe("svlb://editor/one#part");
  await a.load("svlb://editor/loaded");

  // From the fourth entry back to the third, which needs a new document since "/loaded" took the
  // place of the old one.
  page.goBack();
  await expect.poll(() => path()).toEqual(["/one#part", null]);
  // Two steps from the third entry lead to the first, passing over "/one". The state of step 0
  // must be there although the document that set it is gone. The entries ahead remain, so
  // `canGoForward` is true.
  await a.frame.evaluate(() => history.go(-2));
  await expect.poll(() => path()).toEqual(["/zero", { step: 0 }]);
  expect([page.canGoBack, page.canGoForward]).toEqual([false, true]);
  // `b` has kept its own entry through all of the movements in `a`, and one step back there leads
  // to its first address.
  expect(b.view.page.address).toBe("svlb://editor/other");
  b.view.page.goBack();
  await expect.poll(() => b.view.page.address).toBe("svlb://editor/");
});

test("a page leaves its document only when the shell lets it", async () => {
  tests.files.set(
    "/links",
    `<a id="plain" href="/next">1</a> <a id="new" href="/next" target="_blank">2</a>
    <a id="mail" href="mailto:a@b.test">3</a><form action="/form"><button>4</button></form>`,
  );
  await a.load("svlb://editor/links");
  const asked: string[] = [];
  // Every request is noted and cancelled, so the document with the links stays in place for all
  // the clicks. The function returned takes the listener off again, for the last step of the test.
  const stop = a.view.page.on("navigationRequested", ({ address, cancel }) => {
    asked.push(address);
    cancel();
  });
  const windows = collect(a, "windowRequested");
  await a.frame.click("#plain");
  await a.frame.click("#mail");
  await a.frame.click("button");
  // A form is sent a moment after the click.
  await expect.poll(() => asked).toHaveLength(3);
  // Done after the form's request has been heard, because `asked` is compared in order and the
  // form is slower than a script.
  await a.frame.evaluate(() => location.assign("https://elsewhere.test/"));
  // These four ask for a window and must not turn up in `asked`. The frame name tells them apart:
  // "_blank" for the link's target, an empty one for the click with Control and the middle click,
  // and "name" for the call of `open`.
  await a.frame.click("#new");
  await a.frame.click("#plain", { modifiers: ["Control"] });
  await a.frame.click("#plain", { button: "middle" });
  await a.frame.evaluate(() => open("https://elsewhere.test/", "name"));
  await expect.poll(() => windows).toHaveLength(4);
  expect(asked).toEqual([
    "svlb://editor/next",
    "mailto:a@b.test",
    "svlb://editor/form?",
    "https://elsewhere.test/",
  ]);
  // The browser tells of them in any order.
  expect(windows.map(({ address, frameName }) => `${address} ${frameName}`).toSorted()).toEqual([
    "https://elsewhere.test/ name",
    "svlb://editor/next ",
    "svlb://editor/next ",
    "svlb://editor/next _blank",
  ]);
  // After eight attempts to leave, the address is still the same. With the listener gone, the same
  // first link then leads on.
  expect(a.view.page.address).toBe("svlb://editor/links");
  stop();
  await a.frame.click("#plain");
  await expect.poll(() => a.view.page.address).toBe("svlb://editor/next");
});

test("requests reach the shell whole, and so does their cancelling", async () => {
  const aborted = vi.fn();
  // Answers by path: "/api/echo" returns what it received, "/api/slow" waits until it is
  // cancelled, and any other path throws, which serves both the failed fetch and the failed load
  // below.
  tests.answer = async (request) => {
    const { pathname } = new URL(request.url);
    if (pathname === "/api/echo") {
      return Response.json([
        request.method,
        request.headers.get("content-type"),
        await request.text(),
      ]);
    }
    if (pathname !== "/api/slow") throw new Error("broken");
    request.signal.addEventListener("abort", aborted);
    // Settles on the abort alone, so the request is still open when the page cancels it. A request
    // that had been answered could no longer be cancelled.
    await new Promise((resolve) => request.signal.addEventListener("abort", resolve));
    return new Response();
  };
  expect(
    await b.frame.evaluate(async () => {
      const headers = { "content-type": "text/plain" };
      // The body holds a letter of two bytes and a null character, so text cut at the null or read
      // in another encoding would differ.
      const echo = await fetch("/api/echo", { method: "PUT", headers, body: "ä\u0000" });
      return [await echo.json(), await fetch("/api/broken").catch(String)];
    }),
  ).toEqual([["PUT", "text/plain", "ä\u0000"], "TypeError: Failed to fetch"]);
  await b.frame.evaluate(() => {
    // Cancels after 50 milliseconds to let the request reach the shell first. The rejection that
    // follows in the page is caught, as nobody awaits this fetch.
    const cancelling = new AbortController();
    fetch("/api/slow", { signal: cancelling.signal }).catch(() => {});
    setTimeout(() => cancelling.abort(), 50);
  });
  await expect.poll(() => aborted).toHaveBeenCalled();
  // A load whose answer throws must reject, and with `aborted` false, so that the shell can tell a
  // failure from a load that was broken off.
  await expect(b.view.page.load("svlb://editor/broken")).rejects.toMatchObject({ aborted: false });
  tests.answer = null;
  // The failed load may not be left in `b`, which the following tests go on using.
  await b.load("svlb://editor/");
});

test("a request that was cancelled is no error of its page, as one that failed is", async () => {
  const errors: string[] = [];
  // The location of a message about a failed request is the address of that request, so its path
  // says which of the two was reported.
  tests.page.on("console", (message) => {
    if (message.type() === "error") errors.push(new URL(message.location().url).pathname);
  });
  tests.answer = async ({ url }) => {
    throw new DOMException("", url.endsWith("/cancelled") ? "AbortError" : "DataError");
  };
  await a.frame.evaluate(async () => {
    // One after the other, with the cancelled one first. Once "/failed" has been reported, a
    // message about "/cancelled" would have come as well, which gives the negative check its
    // worth.
    for (const address of ["/cancelled", "/failed"]) await fetch(address).catch(() => {});
  });
  tests.answer = null;
  await expect.poll(() => errors).toContain("/failed");
  expect(errors).not.toContain("/cancelled");
});

test("a page that has the focus keeps it when it is given once more", async () => {
  await a.load("svlb://editor/");
  a.view.page.focus();
  await expect.poll(() => a.frame.evaluate(() => document.hasFocus())).toBe(true);
  // The field removes itself when it loses the focus. Even a loss that is made good at once thus
  // leaves a trace that can be counted later.
  await a.frame.evaluate(() => {
    const field = document.createElement("input");
    document.body.append(field);
    field.focus();
    field.onblur = () => field.remove();
  });
  a.view.page.focus();
  // The window does one thing after the other.
  tests.window.setTitle("Focused");
  await expect.poll(() => tests.page.title()).toBe("Focused");
  expect(await a.frame.locator("input").count()).toBe(1);
});

test("a page that takes the focus by itself gets no keys", async () => {
  for (const { load, frame } of [a, b]) {
    await load("svlb://editor/taking");
    await frame.evaluate(() => document.body.append(document.createElement("input")));
  }
  b.view.page.focus();
  await expect.poll(() => b.frame.evaluate(() => document.hasFocus())).toBe(true);
  await b.frame.focus("input");
  // A script in `a` focuses its own field without the shell having given `a` the focus. What is
  // typed next must still arrive in `b`, and the field in `a` must stay empty.
  await a.frame.evaluate(() => document.querySelector("input")!.focus());
  await tests.page.keyboard.type("here");
  await expect.poll(() => b.frame.inputValue("input")).toBe("here");
  expect(await a.frame.inputValue("input")).toBe("");
});

test("a key that comes before the focus does not overtake those that wait for it", async () => {
  tests.files.set("/field", fieldPage);
  await b.load("svlb://editor/field");
  a.view.page.focus();
  await expect.poll(() => a.frame.evaluate(() => document.hasFocus())).toBe(true);
  // With null no page is named yet for the keys, and the focus moves to the element "keys" in the
  // window's page. Typing has to wait for that, or the first letters would still go to `a`.
  tests.window.holdKeys(null);
  await expect.poll(() => tests.page.evaluate(() => document.activeElement?.id)).toBe("keys");
  await tests.page.keyboard.type("first");
  // Stands in for a key that reaches the page before its focus does. Scripted events insert no
  // text, so the field is set here, and only if neither event was cancelled; `every` stops at a
  // cancelled keydown, so no keypress follows it. A "!" accepted at once would come before
  // "first".
  await b.frame.evaluate(() => {
    const field = document.querySelector("input")!;
    const key = { key: "!", charCode: 33, bubbles: true, cancelable: true };
    const isTyped = ["keydown", "keypress"].every((type) =>
      field.dispatchEvent(new KeyboardEvent(type, key)),
    );
    if (isTyped) field.value = "!";
  });
  // Lets the waiting letters go to `b`. The result "first!" shows that the early key was put
  // behind them.
  b.view.page.focus();
  await expect.poll(() => b.frame.inputValue("input")).toBe("first!");
});

test("a page that hangs over a key that has waited keeps none from another page", async () => {
  tests.files.set("/field", fieldPage);
  await b.load("svlb://editor/field");
  const c = await tests.openView();
  // Registered before the page can send, so that the message is not missed.
  const hangs = new Promise((resolve) => tests.host.messages.onMessage("hangs", resolve));
  // The message must go out before the endless loop, after which the page can send nothing more.
  // It tells the test that the page has taken the key and hangs.
  await c.frame.evaluate(() => {
    addEventListener("keydown", () => {
      desktopRuntime.send("hangs");
      for (;;);
    });
  });
  tests.window.holdKeys(null);
  await expect.poll(() => tests.page.evaluate(() => document.activeElement?.id)).toBe("keys");
  await tests.page.keyboard.type("x");
  c.view.page.focus();
  await hangs;
  // `c` will never finish with its "x", so moving the focus on may not depend on an answer from
  // it.
  b.view.page.focus();
  await expect.poll(() => b.frame.evaluate(() => document.hasFocus())).toBe(true);
  await tests.page.keyboard.type("first");
  await expect.poll(() => b.frame.inputValue("input")).toBe("first");
  c.view.page.close();
});

test("keys and clicks wait in their order while a page does what the ones before stand for", async () => {
  tests.files.set("/fields", "<button>Add</button>");
  await b.load("svlb://editor/fields");
  await b.frame.evaluate(() => {
    // Holds the keys first, and a tenth of a second later adds a field and focuses it before `end`
    // is called. In the other order, keys let go by `end` could arrive before their field has the
    // focus.
    const add = () => {
      const end = desktopRuntime.holdKeys();
      setTimeout(() => {
        document.body.appendChild(document.createElement("input")).focus();
        end();
      }, 100);
    };
    addEventListener("keydown", ({ altKey, key }) => altKey && key === "1" && add());
    document.querySelector("button")!.onclick = add;
    // The title tells whether Alt was down at the latest keyup. It is "held" when the 1 comes up
    // and "let go" when Alt itself does, so a lost release of Alt would remain visible.
    addEventListener("keyup", ({ altKey }) => {
      document.title = altKey ? "held" : "let go";
    });
  });
  a.view.page.focus();
  await expect.poll(() => a.frame.evaluate(() => document.hasFocus())).toBe(true);
  tests.window.holdKeys(null);
  await expect.poll(() => tests.page.evaluate(() => document.activeElement?.id)).toBe("keys");
  // All of this waits while no page has the keys. Played back, each Alt+1 must hold up the letters
  // behind it until its field is there; otherwise "one" and "two" would not end up in fields of
  // their own.
  for (const text of ["one", "two"]) {
    await tests.page.keyboard.press("Alt+Digit1");
    await tests.page.keyboard.type(text);
  }
  b.view.page.focus();
  const read = () =>
    b.frame.evaluate(() => Array.from(document.querySelectorAll("input"), ({ value }) => value));
  await expect.poll(read).toEqual(["one", "two"]);
  expect(await b.frame.title()).toBe("let go");

  const { x, y } = (await b.frame.locator("button").boundingBox())!;
  // Now `b` has the focus and the keys come live. The click makes a field too, so it has to wait
  // until "three" is typed, and "four" has to wait for the field that the click makes.
  await tests.page.keyboard.press("Alt+Digit1");
  await tests.page.keyboard.type("three");
  await tests.page.mouse.click(x + 5, y + 5);
  await tests.page.keyboard.type("four");
  await expect.poll(read).toEqual(["one", "two", "three", "four"]);

  // The second field, which holds "two". The double click selects that word and "2" replaces it,
  // but only after "five" has gone into the new field.
  const word = (await b.frame.locator("input").nth(1).boundingBox())!;
  await tests.page.keyboard.press("Alt+Digit1");
  await tests.page.keyboard.type("five");
  await tests.page.mouse.dblclick(word.x + 12, word.y + 9);
  await tests.page.keyboard.type("2");
  await expect.poll(read).toEqual(["one", "2", "three", "four", "five"]);
});

test("a paste brings what was copied just before it, though both had to wait", async () => {
  await a.load("svlb://editor/copies");
  await a.frame.evaluate(() => {
    const field = document.body.appendChild(document.createElement("input"));
    field.value = "old";
    field.focus();
  });
  const { keyboard } = tests.page;
  a.view.page.focus();
  await expect.poll(() => a.frame.evaluate(() => document.hasFocus())).toBe(true);
  // `end` itself is the listener, so the message that the page later posts to itself lets the keys
  // go. Until then the whole sequence below is held.
  await a.frame.evaluate(() => {
    const end = desktopRuntime.holdKeys();
    addEventListener("message", end);
  });
  // In order: select "old", copy it, go to its end, type "!", and paste. A paste that took the
  // clipboard before the waiting copy was done would bring something other than "old".
  for (const key of ["Control+a", "Control+c", "End", "!", "Control+v"]) await keyboard.press(key);
  await a.frame.evaluate(() => postMessage("go on"));
  await expect.poll(() => a.frame.inputValue("input")).toBe("old!old");
});

test("a paste that had to wait arrives whole, also where the browser would not take it at once", async () => {
  const { page } = a.view;
  if (!(page instanceof ChromiumPage)) throw new Error("This is no page of the browser.");
  await a.load("svlb://editor/takes-long-texts");
  page.focus();
  await expect.poll(() => a.frame.evaluate(() => document.hasFocus())).toBe(true);
  await a.frame.evaluate(() => {
    // Keeps the text out of the document and reports its length and last two characters. That is
    // enough to notice a missing part or a lost end, without handing millions of letters back to
    // the test.
    addEventListener("paste", (event) => {
      event.preventDefault();
      const text = event.clipboardData?.getData("text/plain") ?? "";
      document.title = `${text.length} ${text.slice(-2)}`;
    });
  });
  // Each letter takes two bytes on its way.
  const text = `${"é".repeat(52_500_000)}.`;
  const press = { ...plainKey, key: "Paste" };
  // Given to the page directly, with its text, in place of a key from the keyboard. The letters
  // take 105,000,000 bytes in UTF-8 and the full stop one more; the title counts characters, hence
  // 52,500,001.
  await page.type({ press, code: "", keyCode: 0, text, time: 0 });
  await expect.poll(() => a.frame.title()).toBe("52500001 é.");
});

test("a drag after a capital letter is the page's own, with no key on its way", async () => {
  await b.load("svlb://editor/");
  await b.frame.evaluate(() => {
    let start = 0;
    addEventListener("mousedown", ({ clientX }) => {
      start = clientX;
    });
    addEventListener("mouseup", ({ clientX }) => {
      document.title = `${clientX - start} pixels`;
    });
  });
  b.view.page.focus();
  await expect.poll(() => b.frame.evaluate(() => document.hasFocus())).toBe(true);
  const { keyboard, mouse } = tests.page;
  // Press and release both come before the mouse, so no key is pending when the drag begins.
  await keyboard.press("Shift+A");
  const { x, y } = (await b.frame.locator("body").boundingBox())!;
  // Button down at x + 5 and up at x + 45 gives 40 pixels. A mousedown that the page did not get
  // would leave `start` at 0 and change the result.
  await mouse.move(x + 5, y + 5);
  await mouse.down();
  await mouse.move(x + 45, y + 5);
  await mouse.up();
  await expect.poll(() => b.frame.title()).toBe("40 pixels");
});

test("keys go on in a page although a busy one tells late of the focus it had before", async () => {
  const c = await tests.openView();
  for (const { load } of [a, b, c]) await load("svlb://editor/");
  await b.frame.evaluate(() => document.body.append(document.createElement("input")));
  // The loop starts from a timer, so the evaluation can return before the page becomes busy.
  // Awaiting a call that blocked directly would last until the page was free again.
  const stall = ({ frame }: TestView, time: number) =>
    frame.evaluate((duration) => {
      setTimeout(() => {
        for (const end = performance.now() + duration; performance.now() < end; );
      });
    }, time);
  c.view.page.focus();
  await expect.poll(() => c.frame.evaluate(() => document.hasFocus())).toBe(true);

  // While the last page is busy, its keys may still come.
  await Promise.all([stall(c, 800), stall(a, 400)]);
  // Both focus changes are made while `a` and `c` are busy, so what these two tell of their focus
  // can come after `b` has been given it.
  a.view.page.focus();
  b.view.page.focus();
  // Returns when both pages answer again, that is, after their loops. Only then is it tested that
  // late news has not drawn the keys away from `b`.
  await Promise.all([a, c].map(({ frame }) => frame.evaluate(() => 0)));
  await b.frame.focus("input");
  await tests.page.keyboard.type("here");
  await expect.poll(() => b.frame.inputValue("input")).toBe("here");
});

test("keys go on in a view though the browser gives the focus back to the window's page", async () => {
  await b.load("svlb://editor/");
  await b.frame.evaluate(() => document.body.append(document.createElement("input")));
  a.view.page.focus();
  b.view.page.focus();
  await expect.poll(() => b.frame.evaluate(() => document.hasFocus())).toBe(true);
  await b.frame.focus("input");
  // The window's page takes the focus by a script, without the shell asking for it. The letters
  // must reach `b` all the same.
  await tests.page.evaluate(() => window.focus());
  await tests.page.keyboard.type("here");
  await expect.poll(() => b.frame.inputValue("input")).toBe("here");
});

test("a key brings the focus back to the page that it is for, wherever the browser has left it", async () => {
  await b.load("svlb://editor/left");
  await b.frame.evaluate(() => document.body.appendChild(document.createElement("input")).focus());
  // A session with the frame itself can send it a key although the focus is elsewhere, which the
  // keyboard of `tests.page` would not do.
  const browser = await tests.page.context().newCDPSession(b.frame);
  b.view.page.focus();
  const hasFocus = () => b.frame.evaluate(() => document.hasFocus());
  await expect.poll(hasFocus).toBe(true);
  // Takes the focus from the view's element in the window's page behind the host's back; the poll
  // confirms that `b` has lost it.
  await tests.page.evaluate(() => (document.activeElement as HTMLElement).blur());
  await expect.poll(hasFocus).toBe(false);
  const key = { key: "x", code: "KeyX", windowsVirtualKeyCode: 88, text: "x" };
  await browser.send("Input.dispatchKeyEvent", { type: "keyDown", ...key });
  await expect.poll(() => b.frame.inputValue("input")).toBe("x");
  // These go through the ordinary keyboard, to wherever the focus is. That they follow the "x"
  // shows that the first key brought the focus back and was itself not lost.
  await tests.page.keyboard.type("yz");
  await expect.poll(() => b.frame.inputValue("input")).toBe("xyz");
});

test("a click in a page whose keys are for another one is not lost", async () => {
  await a.load("svlb://editor/clicks");
  await a.frame.evaluate(() => {
    const button = document.body.appendChild(document.createElement("button"));
    button.textContent = "Count";
    button.onclick = () => {
      document.title += "1";
    };
  });
  tests.window.holdKeys(null);
  const button = a.frame.locator("button");
  // One click comes before the key and one after it. Each adds a "1" to the title "Page", so
  // "Page11" means that both arrived, and neither twice.
  await button.click();
  await tests.page.keyboard.type("x");
  await button.click();
  await expect.poll(() => a.frame.title()).toBe("Page11");
  // The keys were held for no page, so the focus is given and `finishKeys` awaited before another
  // test begins to type.
  a.view.page.focus();
  await tests.window.finishKeys(a.view.page);
});

test("what is typed after a click does not go ahead of it, however late the host hears of the click", async () => {
  for (const { load, frame } of [a, b]) {
    await load("svlb://editor/field");
    await frame.evaluate(() => document.body.appendChild(document.createElement("input")).focus());
  }
  // Holds the keys in `b` until a message comes, so "before" is still on its way when the click in
  // `a` happens.
  await b.frame.evaluate(() => {
    const end = desktopRuntime.holdKeys();
    addEventListener("message", end);
  });
  tests.window.holdKeys(b.view.page);
  await expect.poll(() => b.frame.evaluate(() => document.hasFocus())).toBe(true);
  const { keyboard, mouse } = tests.page;
  await keyboard.type("before");
  // Keeps `a` busy for half a second within the click, which delays whatever is told of it.
  await a.frame.evaluate(() => {
    addEventListener("click", () => {
      for (const end = performance.now() + 500; performance.now() < end; );
    });
  });
  await a.frame.hover("input");
  // Down and up are separate because the click handler runs at the up. The focus can so be seen to
  // arrive in `a` while the page still answers.
  await mouse.down();
  await expect.poll(() => a.frame.evaluate(() => document.hasFocus())).toBe(true);
  // Not awaited, since the click blocks `a`. The pause of 200 milliseconds is shorter than its
  // 500, so `finishKeys` is called while the page is still busy.
  const typing = Promise.all([mouse.up(), keyboard.type("after")]);
  await new Promise((resolve) => setTimeout(resolve, 200));
  const finished = tests.window.finishKeys(a.view.page).then(() => a.view.page.focus());
  await typing;
  // Lets "before" go after all of "after" has been typed. Each word must still end in the field
  // that it was meant for.
  await b.frame.evaluate(() => postMessage("go on"));
  await finished;
  await expect.poll(() => a.frame.inputValue("input")).toBe("after");
  expect(await b.frame.inputValue("input")).toBe("before");
});

test("no letter that waits is lost when the page loses the focus between two", async () => {
  await b.load("svlb://editor/");
  await b.frame.evaluate(() => {
    document.body.appendChild(document.createElement("input")).focus();
    // The first letter to arrive triggers the loss of the focus, and `once` keeps the later ones
    // from doing it again.
    addEventListener("keydown", () => parent.postMessage("typed", "*"), { once: true });
  });
  await tests.page.evaluate(() => {
    // Runs in the window's page, where the view is the active element. It takes the focus away for
    // 300 milliseconds, with most of the letters still to come, and gives it back.
    const leave = () => {
      const view = document.activeElement as HTMLElement;
      view.blur();
      setTimeout(() => view.focus(), 300);
    };
    addEventListener("message", leave, { once: true });
  });
  tests.window.holdKeys(null);
  await expect.poll(() => tests.page.evaluate(() => document.activeElement?.id)).toBe("keys");
  await tests.page.keyboard.type("all of them");
  b.view.page.focus();
  await expect.poll(() => b.frame.inputValue("input")).toBe("all of them");
});

test("selecting all takes the text of a field, and none outside of fields", async () => {
  tests.files.set("/texts", "<p>Interface</p><input readonly value=typed><p>More</p>");
  await a.load("svlb://editor/texts");
  const read = () => a.frame.evaluate(() => String(getSelection()));
  await a.frame.click("input");
  await tests.page.keyboard.press("Control+a");
  await expect.poll(read).toBe("typed");
  // Puts the focus outside of the field. There the browser's own Control+A would select the whole
  // document, with "Interface" and "More".
  await a.frame.click("p");
  await tests.page.keyboard.press("Control+a");
  expect(await read()).toBe("");
});

test("a double click and a drag select words also when they had to wait for keys", async () => {
  // Each letter typed replaces the content of the paragraph with new nodes. A selection made
  // before the waiting letter would lose its nodes, so the mouse actions count only if they are
  // done after it.
  const redraw = "onkeypress = () => (text.innerHTML = text.innerHTML)";
  const text = "<p id=text contenteditable=true><b>one two three</b></p>";
  tests.files.set("/words", `${text}<input><script>${redraw}</script>`);
  await a.load("svlb://editor/words");
  const { keyboard, mouse } = tests.page;
  await a.frame.click("input");
  const words = (await a.frame.locator("p").boundingBox())!;
  const y = words.y + words.height / 2;
  // Each name is the text that its action should select: the double click takes the word 40 pixels
  // in, and the drag runs from the start to beyond the end.
  const actions = {
    two: () => mouse.dblclick(words.x + 40, y),
    "one two three": async () => {
      await mouse.move(words.x + 1, y);
      await mouse.down();
      await mouse.move(words.x + 200, y);
      await mouse.up();
    },
  };
  for (const [text, act] of Object.entries(actions)) {
    await a.frame.evaluate(() => {
      document.querySelector("input")!.focus();
      // `holdKeys` is called at once, and the function it returns is what the timer runs. The keys
      // are therefore held for half a second from here, with the capital letter and the mouse
      // action behind it.
      setTimeout(desktopRuntime.holdKeys(), 500);
    });
    await keyboard.press("Shift+A");
    await act();
    await expect.poll(() => a.frame.evaluate(() => String(getSelection()).trim())).toBe(text);
  }
  // One letter from each of the two rounds: waiting for the mouse has neither dropped nor doubled
  // any.
  expect(await a.frame.inputValue("input")).toBe("AA");
});

test("the clipboard is open only to pages that the shell allows", async () => {
  const write = () =>
    a.frame.evaluate(() =>
      navigator.clipboard.writeText("text").then(
        () => "written",
        () => "denied",
      ),
    );
  a.view.page.focus();
  // No rule has been set up to here, so this is the answer that pages get without one.
  expect(await write()).toBe("denied");
  // Allows one permission to one page. The rule stays in force for the tests that follow.
  tests.host.permissions.setRule(
    ({ permission, page }) => page === a.view.page && permission === "clipboard-sanitized-write",
  );
  await a.load("svlb://editor/");
  a.view.page.focus();
  await expect.poll(() => write()).toBe("written");
});

test("a page's redirects lead only to secure addresses", async () => {
  const asked: string[] = [];
  const answers: Record<string, ResponseInit> = {
    "https://a.test/there": { status: 302, headers: { location: "https://b.test/end" } },
    "https://a.test/here": { status: 302, headers: { location: "http://127.0.0.1:9/" } },
  };
  // Kept to be put back, because the replacement holds for the whole test process.
  const { fetch } = globalThis;
  globalThis.fetch = async (input) => {
    const { url } = new Request(input);
    asked.push(url);
    // An address without an entry gets status 200 and the text "end". The header added below lets
    // the page, which has another origin, read the answer.
    const { headers, ...init } = answers[url] ?? {};
    const allowed = { "access-control-allow-origin": "*", ...headers };
    return new Response(answers[url] ? null : "end", { ...init, headers: allowed });
  };
  // The `fetch` inside runs in the page and is the browser's own. The replaced one is reached when
  // the host makes the request on the page's behalf.
  const load = (url: string) =>
    a.frame.evaluate(
      (address) =>
        fetch(address).then(
          (response) => response.text(),
          () => "failed",
        ),
      url,
    );
  expect(await load("https://a.test/there")).toBe("end");
  expect(await load("https://a.test/here")).toBe("failed");
  globalThis.fetch = fetch;
  // The insecure address is missing here: the redirect to it was refused before anything was asked
  // of it, and not merely hidden from the page.
  expect(asked).toEqual(["https://a.test/there", "https://b.test/end", "https://a.test/here"]);
});

test("a page that was taken over gains nothing by what it sends", async () => {
  tests.files.set("/taken", "<p>Text</p>");
  const { frame, view } = await tests.openView("svlb://editor/taken");
  // A scripted Control+V looks like the shortcut but comes from no keyboard. The promise gives
  // "pasted" if a paste follows, and "nothing" when 300 milliseconds pass without one.
  const pasted = frame.evaluate(
    () =>
      new Promise((resolve) => {
        addEventListener("paste", () => resolve("pasted"));
        const press = { key: "v", ctrlKey: true, bubbles: true };
        document.body.dispatchEvent(new KeyboardEvent("keydown", press));
        setTimeout(resolve, 300, "nothing");
      }),
  );
  expect(await pasted).toBe("nothing");

  // Clicks count for some seconds, and Playwright's own calls like clicks.
  await expect.poll(() => view.page.isInUse()).toBe(false);
  // A click through the browser's input, unlike the scripted events above, must count as use of
  // the page.
  await frame.getByText("Text").click();
  expect(await view.page.isInUse()).toBe(true);

  // What it calls a download never takes the document's place.
  const { documentId } = view.page;
  const answer = vi.fn(async () => new Response("text"));
  tests.answer = answer;
  await frame.evaluate(() => {
    const link = document.body.appendChild(document.createElement("a"));
    link.href = "/elsewhere";
    link.download = "";
    link.click();
  });
  await expect.poll(() => answer).toHaveBeenCalled();
  // Goes through the document that made the link, after the link's request has reached the shell.
  // An answer here and the unchanged `documentId` show that this document is still in place.
  await frame.evaluate(() => fetch("/later").then((response) => response.text()));
  expect(view.page.documentId).toBe(documentId);
  tests.answer = null;
});

test("a link under the pointer shows no address, and leads where it did", async () => {
  const link = '<a href="/next#x">Next</a><a href="#here">Here</a><input>';
  tests.files.set("/links", `<!doctype html>${link}<script>onhashchange = () => {}</script>`);
  const page = await tests.openView("svlb://editor/links");
  const menus = collect(page, "contextMenuRequested");
  const next = page.frame.getByRole("link", { name: "Next" });
  await next.hover();
  expect(await next.getAttribute("href")).toBeNull();
  // The attribute is gone while the pointer is on the link, yet the menu has to know the full
  // address, including the part after "#".
  await next.click({ button: "right" });
  await expect.poll(() => menus[0]?.linkAddress).toBe("svlb://editor/next#x");
  const here = page.frame.getByRole("link", { name: "Here" });
  await here.click();
  await expect.poll(() => page.view.page.address).toBe("svlb://editor/links#here");
  // Where the link has led, a field takes the focus, and the pointer stays.
  const changes = await here.evaluateHandle((link) => {
    // The array stays in the page, held by the handle. Changes noted later can thus be counted
    // there.
    const records: MutationRecord[] = [];
    new MutationObserver((added) => records.push(...added)).observe(link, { attributes: true });
    return records;
  });
  await page.frame.getByRole("textbox").press("a");
  expect(await here.getAttribute("href")).toBeNull();
  // A key there has no business with the link, whose change would have the page styled anew.
  expect(await changes.evaluate((records) => records.length)).toBe(0);
  await next.focus();
  // Playwright may wait for ever for a page that goes while the key is down.
  next.press("Enter").catch(() => {});
  await expect.poll(() => page.view.page.address).toBe("svlb://editor/next#x");
});

test("an answer that is too long for the browser fails, and the browser lives on", async () => {
  const { frame } = await tests.openView();
  // 100 times 2^20 makes 104,857,600 bytes. The page must get a failed fetch from this, which it
  // can handle, and go on running to report it.
  tests.answer = async () => new Response(new Uint8Array(2 ** 20 * 100));
  const answer = frame.evaluate(() => fetch("/huge").then(String, () => "failed"));
  expect(await answer).toBe("failed");
  tests.answer = null;
});

// The last test: Playwright takes the whole window for crashed afterwards.
test("a page that hangs or crashes takes no other with it", async () => {
  const { view, frame } = await tests.openView();
  // Never returns, so it is not awaited; closing the view ends it with an error, which is caught.
  frame.evaluate("for (;;);").catch(() => {});
  expect(await b.frame.evaluate(() => "alive")).toBe("alive");
  view.page.close();
  const next = await tests.openView();
  expect(await next.frame.evaluate(() => "alive")).toBe("alive");

  // Listening has to begin before the crash, since the event is not repeated for those who come
  // later.
  const gone = collect(next, "processGone");
  const session = await tests.page.context().newCDPSession(next.frame);
  // The page may be gone before it can reply, so the command is not awaited and its failure is
  // ignored.
  session.send("Page.crash").catch(() => {});
  await expect.poll(() => gone).toHaveLength(1);
  expect(next.view.page.isCrashed).toBe(true);
  // The same page object is used again: a load after the crash must clear `isCrashed` and take the
  // new address.
  await next.view.page.load("svlb://editor/again");
  expect([next.view.page.isCrashed, next.view.page.address]).toEqual([
    false,
    "svlb://editor/again",
  ]);
  next.view.page.close();
});
