/*
 * Builds the database's tables and indexes in named steps, each a list of plain statements that
 * `runBoth` turns into a migration. Deleting a user also deletes the workspaces he owns, with
 * their versions, library entries and votes; versions he saved in workspaces of others stay, with
 * `saved_by` emptied. The second step orders the library by a rank that starts at one half, in
 * place of the plain share in `score`. One upvote alone has a score of 1 and nine of ten only 0.9,
 * but their ranks are 2/3 and 10/12, so the entry with more votes comes first.
 */
import { type Migration, sql } from "kysely";

/** Statements for both engines: use only what both understand. */
const runBoth = (...statements: string[]): Migration => ({
  // Runs the statements one after another, since later ones build on earlier ones: a table must be
  // there before its indexes and before the tables that refer to it, as `users` before `sessions`
  // and `library_entries` before `votes`. An error ends the loop, and the statements behind it
  // don't run. `sql.raw` sends the text as it stands, without parameters, so only fixed text
  // belongs in these lists. There is no `down`, so a step brings no way to undo it; this matters
  // most for the update in the second one, which empties answers for good.
  async up(database) {
    for (const statement of statements) await sql.raw(statement).execute(database);
  },
});

/** Each runs once, in the order of the names. What has run anywhere must not change any more. */
export const migrations: Record<string, Migration> = {
  "001-first": runBoth(
    `create table users (id bigint primary key, provider text not null, subject text not null,
      name text, email text, is_moderator smallint not null default 0,
      settings text, settings_at bigint, unique (provider, subject))`,
    `create table sessions (token_hash text primary key, expires_at bigint not null,
      user_id bigint not null references users on delete cascade)`,
    "create index sessions_of_user on sessions (user_id)",
    `create table sign_in_codes (code_hash text primary key, challenge text not null,
      user_id bigint not null references users on delete cascade, expires_at bigint not null)`,
    "create index sign_in_codes_of_user on sign_in_codes (user_id)",

    `create table workspaces (fragment text primary key,
      owner_id bigint references users on delete cascade,
      is_private smallint not null, is_locked smallint not null,
      delete_code text not null unique, last_version integer not null)`,
    "create index workspaces_of_owner on workspaces (owner_id)",
    `create table versions (fragment text not null references workspaces on delete cascade,
      version integer not null, editor_mode text not null, pattern text, content text not null,
      delete_code text not null unique, saved_by bigint references users on delete set null,
      saved_at bigint not null, primary key (fragment, version))`,
    "create index versions_of_user on versions (saved_by)",
    `create table personal_details (user_id bigint not null references users on delete cascade,
      fragment text not null references workspaces on delete cascade, version integer not null,
      title text, tags text not null default '[]', is_favorite smallint not null default 0,
      added_at bigint not null, primary key (user_id, fragment))`,
    "create index personal_details_by_time on personal_details (user_id, added_at, fragment)",
    "create index personal_details_of_workspace on personal_details (fragment)",

    `create table library_entries (fragment text primary key references workspaces on delete cascade,
      version integer not null, editor_mode text not null, flavor text,
      title text not null, description text not null, author text, search_text text not null,
      upvotes bigint not null default 0, downvotes bigint not null default 0,
      score double precision generated always as (case when upvotes + downvotes = 0 then 0
        else upvotes / cast(upvotes + downvotes as double precision) end) stored,
      is_starred smallint not null default 0,
      published_at bigint not null, changed_at bigint not null)`,
    "create index library_by_score on library_entries (score, upvotes, published_at, fragment)",
    "create index library_by_upvotes on library_entries (upvotes, published_at, fragment)",
    "create index library_by_downvotes on library_entries (downvotes, published_at, fragment)",
    "create index library_by_time on library_entries (published_at, fragment)",
    `create table votes (fragment text not null references library_entries on delete cascade,
      user_id bigint not null references users on delete cascade, vote smallint not null,
      primary key (fragment, user_id))`,
    "create index votes_of_user on votes (user_id)",

    `create table quiz_answers (user_id bigint not null references users on delete cascade,
      task integer not null, latest text not null, best text, best_score integer,
      primary key (user_id, task))`,
    "create index quiz_answers_by_score on quiz_answers (task, best_score)",

    `create table conversations (id text primary key,
      user_id bigint references users on delete cascade, messages text not null,
      expires_at bigint not null)`,
    "create index conversations_of_user on conversations (user_id)",
    `create table assistant_usage (user_id bigint not null references users on delete cascade,
      period text not null, used integer not null, primary key (user_id, period))`,
  ),
  "002-ranks": runBoth(
    "drop index library_by_score",
    `create index library_by_rank on library_entries
      ((cast(upvotes + 1 as double precision) / (upvotes + downvotes + 2)),
      upvotes, published_at, fragment)`,
    // Nobody can answer without delimiters in the window: these were records that nobody reached.
    `update quiz_answers set best = null, best_score = null where best like '%,"delimiter":"",%'`,
  ),
};
