const transfer = /^0xa9059cbb0{24}([0-9a-f]{40})([0-9a-f]{64})/;
const approval = /^0x095ea7b3.{24}(.{40})/;

/** What a call of a token's `transfer` pays. Null for other calls. */
export function erc20TransferOf(
  callData: string,
): { readonly amount: bigint; readonly recipient: string } | null {
  const [, recipient, amount] = transfer.exec(callData.toLowerCase()) ?? [];
  return recipient && amount ? { amount: BigInt(`0x${amount}`), recipient: `0x${recipient}` } : null;
}

export function isErc20ApproveCall(callData: string): boolean {
  return callData.toLowerCase().startsWith('0x095ea7b3');
}

/** Who may spend from then on. Null for other calls. */
export function erc20ApproveSpender(callData: string): string | null {
  const spender = approval.exec(callData.toLowerCase())?.[1];
  return spender ? `0x${spender}` : null;
}
