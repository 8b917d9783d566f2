// Plain JavaScript, because Node 20 starts a worker thread without the loader for TypeScript.
import { parentPort } from "node:worker_threads";
import { commands, runLLVM } from "@yowasp/clang";

// Loads the compiler; without a listener of its own each thread would print its progress.
await runLLVM(null, {}, { fetchProgress() {} });

/** Answers {command, args, files, output} with the {content} of the output file, or with {error}. */
parentPort.on("message", async ({ command, args, files, output }) => {
  const messages = [];
  const stderr = (bytes) => bytes && messages.push(Buffer.from(bytes));
  try {
    const results = await commands[command](args, files, { stderr, decodeASCII: false });
    parentPort.postMessage({ content: results[output] });
  } catch (error) {
    parentPort.postMessage({ error: Buffer.concat(messages).toString() || String(error) });
  }
});
