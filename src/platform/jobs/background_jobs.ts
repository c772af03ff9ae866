/**
 * Heavy work off the drawing thread: one worker a call, plain values in and out, the worker ends with it.
 * An error keeps its class and fields.
 */
export interface BackgroundJobs {
  run<Input, Output>(job: BackgroundJob<Input, Output>, input: Input): Promise<Output>;
}

/** Names an entry of the job table; the table loads the code that does the work. */
export interface BackgroundJob<Input, Output> {
  readonly name: string;
  readonly types?: { readonly input: Input; readonly output: Output };
}
