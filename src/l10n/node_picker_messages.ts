export const NodePickerMessages = {
  /** The network alone may go to a second line. */
  title: (network: string) => `Select\u00a0node\u00a0· ${network}`,
  refresh: 'Refresh latencies',

  nodes: 'Daemon nodes',
  automatic: 'Automatic (fastest)',
  automaticBody: 'Checks node speeds at launch and connects to the fastest',
  active: 'Active',
  checking: 'Checking…',
  unreachable: 'Unreachable',
  wrongNetwork: 'Wrong network',
  cannotSync: 'Sync failed',
  removeCustom: 'Remove custom node',

  customNode: 'Custom node',
  customHint: 'host:port (e.g. 1.2.3.4:11211)',
  addAndSelect: 'Add & select',
  invalidAddress: 'Enter a valid host:port (e.g. 1.2.3.4:11211)',
  serverOnWrongNetwork: "That server is on another network, so it can't be used.",
} as const;
