import type { NodeProbeResult } from '#/core/nodes/node_probe_result';
import { NodeMessages } from '#/l10n/node_messages';
import { NodePickerMessages } from '#/l10n/node_picker_messages';
import styles from './latency_badge.module.css';

/** How fast a node answered, or why it is of no use. Null: it is being asked. */
export function LatencyBadge({ result }: { result: NodeProbeResult | null }) {
  const [quality, text] = describe(result);
  return (
    <span className={styles.badge} data-quality={quality}>
      {text}
    </span>
  );
}

function describe(result: NodeProbeResult | null): [quality: string, text: string] {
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
  const quality = latencyMs < 150 ? 'good' : latencyMs < 500 ? 'fair' : 'bad';
  return [quality, NodeMessages.nodePickerLatencyMs(latencyMs)];
}
