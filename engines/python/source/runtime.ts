/**
 * What is used of CPython's program: its C interface under its own names, and views of its memory.
 * An object is the address of a Python object; who is given a new reference to one must let go of it.
 */
export interface PythonRuntime {
  readonly memory: WebAssembly.Memory;
  /** These three are replaced whenever the memory grows, so read them anew after each call. */
  readonly HEAPU8: Uint8Array<ArrayBuffer>;
  readonly HEAP32: Int32Array<ArrayBuffer>;
  readonly HEAPU32: Uint32Array<ArrayBuffer>;
  _malloc(bytes: number): number;
  _realloc(address: number, bytes: number): number;
  _free(address: number): void;
  stringToNewUTF8(text: string): number;
  stackSave(): number;
  stackRestore(top: number): void;

  /** Addresses of the places that hold these exceptions. */
  readonly _PyExc_MemoryError: number;
  readonly _PyExc_OverflowError: number;
  readonly _PyExc_RecursionError: number;
  _PyErr_Occurred(): number;
  _PyErr_ExceptionMatches(exception: number): number;
  _PyErr_Clear(): void;

  _Py_InitializeEx(withSignals: number): void;
  _PyRun_SimpleString(program: number): number;
  _PyImport_AddModule(name: number): number;
  _PyModule_GetDict(module: number): number;
  _PyDict_GetItemString(dictionary: number, name: number): number;
  _PyObject_GetAttrString(object: number, name: number): number;
  /** Like all calls below, answers a new reference, or 0 with the exception left to be read. */
  _PyObject_Vectorcall(callable: number, args: number, count: number, names: number): number;
  _PyUnicode_DecodeUTF8(address: number, length: number, errors: number): number;
  _PyLong_FromLong(value: number): number;
  _PyIter_Next(iterator: number): number;
  _PyLong_AsLong(object: number): number;
  _PyBytes_AsString(bytes: number): number;
  _PyBytes_Size(bytes: number): number;
  _Py_IncRef(object: number): void;
  _Py_DecRef(object: number): void;

  /** The files that the program sees, while it is being started. */
  readonly FS: {
    mkdirTree(path: string): void;
    writeFile(path: string, content: Uint8Array): void;
  };
}

/** The default export of the script that belongs to the program. */
export type CreateRuntime = (settings: object) => Promise<Omit<PythonRuntime, "memory">>;

/**
 * Python then raises its own error. The memory never shrinks, and grows by up to 96 MB more than is
 * asked for. All addresses stay positive, so that a negative number can only be a failure.
 */
const MOST_MEMORY = 400 * 1024 * 1024;

interface Imports extends WebAssembly.Imports {
  env: Record<string, (...args: never[]) => unknown> & {
    emscripten_resize_heap(bytes: number): number;
  };
}

/** Starts CPython's program, without starting Python itself. */
export async function startRuntime(
  createRuntime: CreateRuntime,
  program: WebAssembly.Module,
  {
    prepare,
    mostMemory = MOST_MEMORY,
  }: {
    prepare?: (runtime: PythonRuntime) => void;
    mostMemory?: number;
  } = {},
): Promise<PythonRuntime> {
  let memory: WebAssembly.Memory | undefined;
  const errorMarker = Symbol("error");
  const runtime = await createRuntime({
    noInitialRun: true,
    preRun: prepare ? [prepare] : [],
    // For the package's own way to run Python from JavaScript, which stays unused. Told that it is in
    // this browser, it opens no message channel, which would keep Node from ending.
    API: { config: {}, runtimeEnv: { IN_SAFARI: true } },
    instantiateWasm(
      imports: Imports,
      finish: (instance: WebAssembly.Instance, program: WebAssembly.Module) => void,
    ) {
      const { env } = imports;
      env.Jsv_GetError_import = () => errorMarker;
      env.JsvError_Check = (value: unknown) => value === errorMarker;
      const resize = env.emscripten_resize_heap;
      env.emscripten_resize_heap = (bytes) => (bytes >>> 0 > mostMemory ? 0 : resize(bytes));
      WebAssembly.instantiate(program, imports).then((instance) => {
        memory = instance.exports.memory as WebAssembly.Memory;
        finish(instance, program);
      });
      return {};
    },
  });
  return Object.assign(runtime, { memory: memory! });
}
