import { execFileSync } from "node:child_process";
import { chownSync, existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";

/** Where Debian keeps the programs of each version, off the path. */
const VERSIONS = "/usr/lib/postgresql";

function findProgram(name: string): string {
  if (!existsSync(VERSIONS)) return name;
  const newest = Math.max(...readdirSync(VERSIONS).map(Number));
  return join(VERSIONS, String(newest), "bin", name);
}

const readId = (flag: string) => Number(execFileSync("id", [flag, "postgres"]));

export interface Postgres {
  address: string;
  /** Ends it as a loss of power would, and starts it again. */
  crash(): Promise<void>;
  stop(): void;
}

/** Starts a PostgreSQL of the test's own, on a socket in its folder: tests side by side need no ports. */
export function startPostgres(): Postgres {
  const folder = mkdtempSync(join(tmpdir(), "sievelab-postgres-"));
  // It refuses to run as root.
  const isRoot = process.getuid?.() === 0;
  const [uid, gid] = isRoot ? [readId("-u"), readId("-g")] : [];
  if (uid && gid) chownSync(folder, uid, gid);
  const run = (program: string, ...parameters: string[]) => {
    const all = ["-D", join(folder, "data"), ...parameters];
    execFileSync(findProgram(program), all, { uid, gid, cwd: folder, stdio: "ignore" });
  };
  run("initdb", "--username=postgres", "--auth=trust", "--encoding=UTF8", "--no-sync");
  const start = () =>
    run("pg_ctl", "start", "--wait", "-l", join(folder, "log"), "-o", `-k ${folder} -h ''`);
  start();
  return {
    address: `postgres://postgres@${encodeURIComponent(folder)}/postgres`,
    async crash() {
      const [id] = readFileSync(join(folder, "data/postmaster.pid"), "utf8").split("\n");
      process.kill(Number(id), "SIGKILL");
      // It starts only when all processes of the killed one have noticed.
      for (let attempt = 1; ; attempt++) {
        try {
          return start();
        } catch (error) {
          if (attempt === 100) throw error;
          await setTimeout(100);
        }
      }
    },
    stop() {
      run("pg_ctl", "stop", "--wait", "--mode=immediate");
      rmSync(folder, { recursive: true });
    },
  };
}
