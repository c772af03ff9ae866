/**
 * What became of a broadcast: "accepted" also when the network has the transaction already; "refused" when the network
 * doesn't take it; "unsent" when no byte of it left. Whenever it may have left, the call fails instead.
 */
export type BroadcastAnswer =
  { readonly outcome: 'accepted' } | { readonly outcome: 'refused' | 'unsent'; readonly reason: string };
