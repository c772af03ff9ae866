export const SyncDetailsMessages = {
  restoringTitle: 'Restoring your wallet',
  syncingTitle: 'Syncing your wallet',

  stageConnecting: 'Connecting to the node.',
  stageWaitingForBlocks: 'Waiting for the node to send blocks.',
  stageGettingBlocks: 'Getting blocks to check.',
  stageCheckingBlocks: 'Checking blocks for your transactions.',
  stageUpdatingBalance: 'All blocks checked. Updating your balance.',

  stepConnect: 'Connect',
  stepScan: 'Scan blocks',
  stepUpdate: 'Update balance',

  restoringShieldedBody:
    'Because you restored from a recovery phrase, your wallet is scanning from its birthday height, trial-decrypting every shielded output since then with your keys. Balance and history fill in round by round; memos appear once their transactions are decoded.',
  restoringBody:
    'Because you restored from a recovery phrase, your wallet is scanning the blockchain to rebuild your balance and transaction history. Both fill in as the scan progresses.',
  failedTitle: 'Sync interrupted',
  failedBody:
    'Your wallet and funds are safe. Only syncing was interrupted. This is usually the node or your connection; trying another node often fixes it.',
  engineStoppedBody:
    'Your wallet and funds are safe. Only syncing was interrupted. It goes on as soon as the wallet has been opened again.',
  syncedTitle: 'Up to date',
  syncedBody: 'Your wallet has checked every block and your balance is current.',
  scanningTitle: 'Scanning for your funds',
  scanningBody:
    'Your wallet is rebuilding your balance and history from your recovery phrase. Transactions appear gradually as the scan progresses.',
  blockchainTitle: 'Syncing blockchain',
  blockchainShieldedBody:
    'Your wallet is fetching compact blocks from the light server and trial-decrypting shielded outputs with your keys, in rounds of a few hundred blocks. Your balance updates after each round; a scan from far back can take a while.',
  blockchainBody:
    'Your wallet is downloading new blocks and checking each one for your transactions. Your balance updates as it goes.',
  olderMoneroBlocksBody: 'Blocks from before August 2022 take longer.',
  connectingTitle: 'Connecting to node',
  connectingBody: 'Contacting your node to check for new blocks. This usually takes a few seconds.',
  behindTitle: 'Your node is behind',
  notConnectedTitle: 'Not connected',
  notConnectedBody: "Your wallet isn't connected to a node yet, so it can't check for new transactions.",

  progress: 'Progress',
  blocks: 'Blocks',
  blocksRemaining: 'Blocks remaining',
  speed: 'Speed',
  measuring: 'Measuring…',
  downloadSpeed: 'Download speed',
  timeRemaining: 'Time remaining',
  roughTimeRemaining: 'Rough time remaining',
  elapsed: 'Elapsed',
  network: 'Network',
  node: 'Node',
  chosenNode: 'Your choice',
  unreachableSince: 'Not syncing since',

  fundsAreSafe: 'Your funds are safe. Keep the app open until this finishes.',
  tryAnotherNode: 'Try another node',
  switching: 'Switching…',

  syncDetailsUnreachableBody: (network: string) =>
    `The ${network} network can't be reached right now. Your wallet and funds are safe. This is usually the node or your connection; trying another node often fixes it.`,
  syncDetailsBehindBody: (blocks: string) =>
    `Your node lacks the latest ${blocks} blocks, so the newest payments may be missing here. Your wallet and funds are safe. The node may catch up by itself, or you can try another one.`,
  syncDetailsBlocksValue: (current: string, total: string) => `${current} of ${total}`,
  syncDetailsDownloadKbValue: (speed: string) => `${speed} KB/s`,
  syncDetailsDownloadMbValue: (speed: string) => `${speed} MB/s`,
  syncDetailsSpeedValue: (speed: string) => `~${speed} blocks/s`,
} as const;
