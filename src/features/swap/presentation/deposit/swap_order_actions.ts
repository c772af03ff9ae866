/** What can be done with an order. */
export interface SwapOrderActions {
  readonly refresh: () => void;
  readonly retry: () => void;
  /** Pays what the order asks for now. */
  readonly acceptAmount: (amount: bigint) => void;
  readonly newSwap: () => void;
  readonly cancel: () => void;
  readonly done: () => void;
}
