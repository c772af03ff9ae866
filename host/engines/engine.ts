/** What an engine is given by the process that it runs in. */
export interface EngineContext {
  /** The real place of one of the app's own paths, such as "/support/wallet". */
  resolvePath(path: string): string;
  /** Tells the page that started the engine. "engine.trouble" goes into the host's log instead. */
  emit(name: string, value: unknown): void;
  readonly settings: EngineSettings;
}

/**
 * Set by the process that started the host, such as a test that wants an engine to be slow. The host adds whether the
 * device `isOffline`.
 */
export type EngineSettings = Readonly<Record<string, unknown>>;

/**
 * One engine, alone in its process. Work that blocks belongs into a worker thread of its own: this thread
 * must stay free to answer other calls, and to notice that the host is gone.
 */
export interface Engine {
  /** Own members, and nothing else, are called by the page. Calls overlap. */
  readonly methods: Readonly<Record<string, (...values: never[]) => unknown>>;
  configure?(settings: EngineSettings): void;
  /** The last chance to write what is unsaved; soon after, the process is killed. */
  close?(): Promise<void>;
}

export type CreateEngine = (context: EngineContext) => Engine | Promise<Engine>;
