/*
 * Checks over HTTP how workspaces are saved, opened, deleted and claimed, on the databases that
 * describeOnEachDatabase provides. A caller is either server.nobody, who has no account, or a user
 * from signIn. The helper save gives the parsed answer of a save and read the parsed body, while
 * ask gives the raw response where a status or header matters. Fragments, save codes and delete
 * codes from earlier answers feed the later requests, so the steps within a test depend on their
 * order.
 */
import { randomUUID } from "node:crypto";
import { expect, test } from "vitest";
import { type Caller, content, describeOnEachDatabase } from "../test-support/test-server.ts";

/**
 * Content in another editor mode than the shared one. The NUL character inside the input has to
 * survive storing; PostgreSQL, for one, doesn't take it in a text column.
 */
const pipeline = { editorMode: "text-pipeline", initialInput: "a\0b", layers: [] };

describeOnEachDatabase((server) => {
  test("what was saved comes back as it was", async () => {
    const { permalinkFragment: fragment } = await server.nobody.save();
    // A save sends editorMode, but the answer calls it preferredEditorMode, so it is compared
    // apart from the rest.
    const { editorMode, ...rest } = content;
    expect(await server.nobody.read("GET", `/api/workspace/${fragment}/1`)).toMatchObject({
      ...rest,
      preferredEditorMode: editorMode,
      isOwner: false,
      isEditable: true,
      permalinkDeleteCode: null,
      permalinkVersionDeleteCode: null,
    });

    // With a fragment in the body the save adds version 2 to the same workspace instead of
    // creating another one.
    const body = { permalinkFragment: fragment, ...pipeline };
    await server.nobody.ask("POST", "/api/workspace", body);
    expect(await server.nobody.read("GET", `/api/workspace/${fragment}/2`)).toMatchObject({
      preferredEditorMode: "text-pipeline",
      textPipeline: { initialInput: "a\0b", layers: [] },
    });
    // toEqual is strict here: the list carries numbers and modes in ascending order, but no
    // content and no delete codes.
    expect(await server.nobody.read("GET", `/api/workspace/${fragment}`)).toEqual({
      permalinkFragment: fragment,
      versions: [
        { version: 1, preferredEditorMode: "match" },
        { version: 2, preferredEditorMode: "text-pipeline" },
      ],
    });
  });

  // A save code marks attempts that belong to one save. The same text again gives the same answer,
  // and a changed text takes the place of the earlier attempt.
  test("however often a save without an answer is tried again, there is one workspace", async () => {
    const anna = await server.signIn("carla");
    const saveCode = randomUUID();
    // What is in more comes last, so it can replace parts of the default save.
    const save = (caller: Caller, more = {}) => caller.save({ saveCode, ...more });
    // The first attempt may still be running.
    const [first, again] = await Promise.all([save(anna), save(anna)]);
    expect(again).toEqual(first);
    const { permalinkFragment } = first;
    // What was taken out of the text before it was sent again is nowhere to be read.
    expect(await save(anna, { regex: "b+" })).toMatchObject({ permalinkFragment, version: 2 });
    // Version 1 is gone, not merely followed by version 2, because both came with the same save
    // code.
    expect(await anna.read("GET", `/api/workspace/${permalinkFragment}`)).toEqual({
      permalinkFragment,
      versions: [{ version: 2, preferredEditorMode: "match" }],
    });

    // What is to be private, or another's, must not be added to what is public.
    const copies = [await save(anna, { saveMode: "private" }), await save(server.nobody)];
    // The save code is the same in all three, yet a different mode or a different caller leads to
    // a workspace of its own.
    const fragments = [first, ...copies].map((saved) => saved.permalinkFragment);
    expect(new Set(fragments).size).toBe(3);

    // The same rule for a version added to an existing workspace: two attempts at once give
    // version 3 twice, not 3 and 4.
    const update = { permalinkFragment, saveCode: randomUUID() };
    const answers = await Promise.all([server.nobody.save(update), server.nobody.save(update)]);
    expect(answers[0]).toMatchObject({ version: 3, permalinkDeleteCode: null });
    expect(answers[1]).toEqual(answers[0]);
  });

  // basedOn names the latest version that the writer knows. A save is refused if somebody else's
  // version has come after it.
  test("a version that its writer has not seen is not buried", async () => {
    const [clara, david] = [await server.signIn("clara"), await server.signIn("david")];
    const { permalinkFragment } = await clara.save();
    // basedOn travels in the address, everything else in the body. Without a code of its own a
    // call counts as a new save.
    const save = (caller: Caller, basedOn: number, regex: string, saveCode = randomUUID()) =>
      caller.ask("POST", `/api/workspace?basedOn=${basedOn}`, {
        ...{ ...content, regex },
        ...{ permalinkFragment, saveCode },
      });
    // Clara keeps this code through the refusal and all her later attempts, which makes them one
    // save.
    const saveCode = randomUUID();
    expect((await save(david, 1, "b")).status).toBe(200);
    // David's version 2 exists by now, but Clara has seen only version 1.
    const refused = await save(clara, 1, "c", saveCode);
    expect([refused.status, await refused.json()]).toEqual([
      409,
      { error: "Version 2 has come since" },
    ]);
    expect((await save(clara, 2, "c", saveCode)).status).toBe(200);
    // The answer got lost: the same save again, also with a text that was changed meanwhile, is no other's.
    expect(await (await save(clara, 2, "c", saveCode)).json()).toMatchObject({ version: 3 });
    // Version 3 is newer than the 2 she names, but it is her own attempt, so there is no conflict.
    // The changed text becomes version 4 and version 3 goes, which leaves 1, 2 and 4.
    expect(await (await save(clara, 2, "d", saveCode)).json()).toMatchObject({ version: 4 });
    const { versions } = await clara.read("GET", `/api/workspace/${permalinkFragment}`);
    expect(versions.map((saved: { version: number }) => saved.version)).toEqual([1, 2, 4]);
    // Who doesn't say what they have seen is asked nothing.
    expect(await david.save({ permalinkFragment })).toMatchObject({ version: 5 });
  });

  test("what is written for a private workspace stays out of one that was made public", async () => {
    const clara = await server.signIn("clara");
    const { permalinkFragment } = await clara.save({ saveMode: "private" });
    const body = { permalinkFragment, ...content };
    // The request stays the same for both calls; what changes between them is the workspace. The
    // first is accepted while it is private, the second gets 409 once it is public.
    const save = () => clara.ask("POST", "/api/workspace?isPrivate=true", body);
    expect((await save()).status).toBe(200);
    const change = { isPrivate: false };
    await clara.ask("PUT", `/api/user/history/${permalinkFragment}/private`, change);
    expect((await save()).status).toBe(409);
  });

  // The count at the end matters as much as the status: a refusal after a partial write would
  // leave a second version behind.
  test("what only a newer server could keep is refused, and nothing of it stays", async () => {
    const { permalinkFragment } = await server.nobody.save();
    const later = { ...content, permalinkFragment, contentVersion: 99, mood: "sunny" };
    expect((await server.nobody.ask("POST", "/api/workspace", later)).status).toBe(501);
    const { versions } = await server.nobody.read("GET", `/api/workspace/${permalinkFragment}`);
    expect(versions).toHaveLength(1);
  });

  test("without an account the codes of a save delete a version, then everything", async () => {
    const first = await server.nobody.save();
    const { permalinkFragment, permalinkDeleteCode } = first;
    const second = await server.nobody.save({ permalinkFragment });
    // The code for the whole workspace is given out with its first save. A later anonymous save
    // gets null for it, so first has to be kept until the end.
    expect(second).toMatchObject({ version: 2, permalinkDeleteCode: null, savedToAccount: false });

    // An empty version leaves the address ending in a slash, which asks for the whole workspace to
    // be deleted.
    const remove = (version: number | "", deleteCode: string) =>
      server.nobody.ask("DELETE", `/api/workspace/${version}`, { deleteCode });
    // A version's code fits that version alone: the code of version 2 doesn't open version 1, and
    // the answer is the same 404 as for something that doesn't exist.
    expect((await remove(1, second.permalinkVersionDeleteCode)).status).toBe(404);
    const partly = await remove(2, second.permalinkVersionDeleteCode);
    // The header is set when nothing is left. Here version 1 remains, and the body lists it.
    expect(partly.headers.has("x-deleted-workspace")).toBe(false);
    expect(await partly.json()).toEqual([{ version: 1, preferredEditorMode: "match" }]);
    // A number is never used twice: old links must not lead to something else.
    expect((await server.nobody.save({ permalinkFragment })).version).toBe(3);

    const wholly = await remove("", permalinkDeleteCode);
    expect(wholly.headers.get("x-deleted-workspace")).toBe(permalinkFragment);
    expect(await wholly.json()).toEqual([]);
    expect((await server.nobody.ask("GET", `/api/workspace/${permalinkFragment}`)).status).toBe(
      404,
    );
  });

  test("a workspace goes with its last version", async () => {
    const saved = await server.nobody.save();
    const body = { deleteCode: saved.permalinkVersionDeleteCode };
    // The code is that of the version, not of the workspace. As no other version remains, the
    // answer still reports the whole workspace as deleted.
    const answer = await server.nobody.ask("DELETE", "/api/workspace/1", body);
    expect(answer.headers.get("x-deleted-workspace")).toBe(saved.permalinkFragment);
  });

  test("versions saved at the same time get a number each", async () => {
    const { permalinkFragment } = await server.nobody.save();
    // All eight requests start before one is awaited, so they compete for the next number. Version
    // 1 exists already, which leaves 2 to 9.
    const saves = Array.from({ length: 8 }, () => server.nobody.save({ permalinkFragment }));
    const versions = (await Promise.all(saves)).map(({ version }) => version);
    // sort without a comparison orders numbers as text. That is right as long as they have one
    // digit: a 10 would come before the 2.
    expect(versions.sort()).toEqual([2, 3, 4, 5, 6, 7, 8, 9]);
  });

  test("a claim with the right codes takes anonymous saves into the account", async () => {
    const [anna, ben] = [await server.signIn("anna"), await server.signIn("ben")];
    const [first, second] = [await server.nobody.save(), await server.nobody.save()];
    const update = await server.nobody.save({ permalinkFragment: second.permalinkFragment });
    // All claims of a call go in one request, because they are to succeed or fail together.
    const claim = (caller: typeof anna, ...claims: object[]) =>
      caller.ask(
        "POST",
        "/api/workspace/claim",
        claims.map((item) => ({ action: "add", ...item })),
      );
    // A claim without a version is for the whole workspace and needs the workspace's code.
    const whole = ({ permalinkFragment, permalinkDeleteCode: deleteCode }: typeof first) => ({
      permalinkFragment,
      deleteCode,
    });

    // One wrong code, and nothing changes.
    const foreign = { ...whole(second), deleteCode: first.permalinkDeleteCode };
    // The first claim is valid, the second carries the code of another workspace. That Ben can
    // take the first one afterwards shows that it was not left with Anna.
    expect((await claim(anna, whole(first), foreign)).status).toBe(403);
    expect((await claim(ben, whole(first))).status).toBe(200);
    // Repeating a claim does no harm to its owner, but for anybody else the right code no longer
    // helps: Anna gets 409.
    expect((await claim(ben, whole(first))).status).toBe(200);
    expect((await claim(anna, whole(first))).status).toBe(409);

    // This claim is for a single version, with that version's code. It appears in Anna's history,
    // but doesn't make her the owner of the workspace.
    const { permalinkFragment, version, permalinkVersionDeleteCode: versionDeleteCode } = update;
    const answer = await claim(anna, { permalinkFragment, version, versionDeleteCode });
    expect(await answer.json()).toEqual([{ action: "add", permalinkFragment, version }]);
    const { data } = await anna.read("GET", "/api/user/history/all/1");
    expect(data).toMatchObject([{ permalinkFragment, version, isOwner: false }]);
  });
});
