export const SyncTroubleMessages = {
  unclear: 'Something went wrong while the wallet was syncing.',

  syncTroubleUnreachable: (node: string) => `${node} can't be reached.`,
  syncTroubleSilent: (node: string) => `${node} doesn't answer.`,
  syncTroubleBusy: (node: string) => `${node} has too much to do right now.`,
  syncTroubleStuck: (node: string) => `${node} hears of no new blocks.`,
  syncTroubleOtherNetwork: (node: string, network: string) => `${node} isn't a ${network} node.`,
  syncTroubleUseless: (node: string) => `${node} gives no useful answers.`,
} as const;
