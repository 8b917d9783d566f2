import { isFulfilled, isRejected, type UnknownAction } from "@reduxjs/toolkit";
import type { LibraryDetails, PermalinkDetails, UserDetails } from "@sievelab/schemas";
import type { WorkspaceAddress } from "../page/index.ts";
import type { Settings } from "./settings/settings.ts";
import type { SavedWorkspace } from "./workspace/saved-workspace.ts";

interface Endpoint<Request, Answer = unknown> {
  request: Request;
  answer: Answer;
}

/** Changes some details of a saved workspace; nothing is read from the answer. */
type Change<Details> = Endpoint<{ permalinkFragment: string; body: Partial<Details> }>;

/** The requests to the backend whose answers the slices take in, by the names of their endpoints. */
interface Endpoints {
  getSettings: Endpoint<undefined, Partial<Settings>>;
  getWorkspace: Endpoint<{ permalinkFragment: string; version: number }, SavedWorkspace>;
  deleteWorkspace: Endpoint<WorkspaceAddress>;
  claimWorkspaces: Endpoint<unknown, (WorkspaceAddress & { action: "add" | "delete" })[]>;
  favoriteWorkspace: Change<UserDetails>;
  lockWorkspace: Change<PermalinkDetails>;
  privateWorkspace: Change<PermalinkDetails>;
  setWorkspaceTitle: Change<PermalinkDetails>;
  setWorkspaceTags: Change<PermalinkDetails>;
  updateLibraryEntry: Change<LibraryDetails>;
}

type EndpointName = keyof Endpoints;

interface RequestAction<Name extends EndpointName> extends UnknownAction {
  meta: { arg: { endpointName: Name; originalArgs: Endpoints[Name]["request"] } };
}

interface AnswerAction<Name extends EndpointName> extends RequestAction<Name> {
  payload: Endpoints[Name]["answer"];
}

interface FailureAction<Name extends EndpointName> extends RequestAction<Name> {
  /** Absent when the request was never sent. */
  payload?: { status: number | string };
}

/** Matches the answer to a request of this endpoint. */
export function isAnswerTo<Name extends EndpointName>(name: Name) {
  return (action: UnknownAction): action is AnswerAction<Name> =>
    isFulfilled(action) && getEndpointName(action) === name;
}

/** Matches the failure of a request of this endpoint. */
export function isFailureOf<Name extends EndpointName>(name: Name) {
  return (action: UnknownAction): action is FailureAction<Name> =>
    isRejected(action) && getEndpointName(action) === name;
}

function getEndpointName(action: { meta: { arg: unknown } }): unknown {
  const { arg } = action.meta;
  return typeof arg === "object" && arg !== null && "endpointName" in arg ? arg.endpointName : null;
}
