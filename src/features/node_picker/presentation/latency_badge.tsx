/*
 * Turns the verdict on a node into a short text and a quality that the stylesheet can colour by.
 */
import { NodeMessages } from '#/l10n/node_messages';
import { NodePickerMessages } from '#/l10n/node_picker_messages';
import styles from './latency_badge.module.css';
import type { NodeVerdict } from './node_picker_state';

/** How fast a node answered, or why it is of no use. */
export function LatencyBadge({ verdict }: { verdict: NodeVerdict }) {
  const [quality, text] = describe(verdict);
  return (
    <span className={styles.badge} data-quality={quality}>
      {text}
    </span>
  );
}

/**
 * The first reason that holds wins, so the order matters: a node that never answered is
 * unreachable before anything else is said of it, and a latency counts only when nothing is wrong.
 */
function describe({ result, blocksBehind, cannotSync }: NodeVerdict): [quality: string, text: string] {
  if (!result) {
    return ['unknown', NodePickerMessages.checking];
  }
  const { latencyMs, wrongChain } = result;
  if (latencyMs === null) {
    return ['bad', NodePickerMessages.unreachable];
  }
  if (wrongChain) {
    return ['bad', NodePickerMessages.wrongNetwork];
  }
  if (cannotSync) {
    return ['bad', NodePickerMessages.cannotSync];
  }
  if (blocksBehind > 0) {
    return ['bad', NodeMessages.nodePickerBehind(blocksBehind)];
  }
  // Both limits belong to the slower side: 149 is good, 150 is fair, 499 is fair and 500 is bad.
  const quality = latencyMs < 150 ? 'good' : latencyMs < 500 ? 'fair' : 'bad';
  return [quality, NodeMessages.nodePickerLatencyMs(latencyMs)];
}
