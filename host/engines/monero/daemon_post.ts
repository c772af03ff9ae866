export interface DaemonAnswer {
  readonly status: number;
  readonly body: Uint8Array;
}

/** Every failure is an `HttpFailure`, whose kind tells whether anything was sent. */
export type DaemonPost = (path: string, body: Uint8Array) => Promise<DaemonAnswer>;
