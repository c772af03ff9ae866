/** A question to one of the services. */
export interface SwapRequest {
  readonly query: Readonly<Record<string, string>>;
  readonly body: unknown;
  readonly path: readonly string[];
}

/** By the names of the requests. Each gives an answer, or a `SwapRefusal`. */
export type SwapRoutes = Readonly<Record<string, (request: SwapRequest) => unknown>>;

export class SwapRefusal {
  constructor(
    readonly message: string,
    readonly status = 400,
    /** Figures that say more. */
    readonly payload?: object,
  ) {}
}
