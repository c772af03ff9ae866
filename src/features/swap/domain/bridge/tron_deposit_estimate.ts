export interface TronDepositEstimate {
  /** What the deposit and its approvals cost, in sun. */
  readonly networkFee: bigint;
  /** The most USDT that the router takes now. */
  readonly maxAmount: bigint;
}
