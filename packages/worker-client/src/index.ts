export { getErrorMessage } from "./error-message.ts";
export type {
  EngineErrorValue,
  WorkerPhase,
  WorkerReply,
  WorkerRunOptions,
  WorkerRunOutcome,
  WorkerRunRequest,
} from "./protocol.ts";
export { LOAD_LIMIT_MS, WorkerClient, type WorkerPort } from "./worker-client.ts";
export {
  EngineError,
  postEngineError,
  postFatalError,
  postReady,
  postSuccess,
  type RunAnswer,
  serveRuns,
} from "./worker-server.ts";
