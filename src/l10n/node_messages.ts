export const NodeMessages = {
  nodePickerCustomRemoved: (node: string) => `Removed ${node}`,
  nodePickerBehind: (blocks: number) => `${blocks} blocks behind`,
  nodePickerLatencyMs: (milliseconds: number) => `${milliseconds} ms`,
  nodeSwitchFailed: (node: string) => `Couldn't switch node. Still on ${node}.`,
  nodeSwitched: (node: string) => `Now using ${node}`,
} as const;
