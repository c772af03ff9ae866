/*
 * Registers how a node picker is built for a coin. The three services are looked up inside the
 * callback, so they need to be registered only by the time a picker is asked for.
 */
import { nodeLatencyProbeToken } from '#/core/nodes/node_latency_probe';
import { nodeSelectionServiceToken } from '#/core/nodes/node_selection_service';
import { nodeMonitorToken } from '#/core/session/node_monitor';
import { sl } from '#/toolkit/locator';
import { NodePickerCubit, nodePickerCubitToken } from './presentation/node_picker_cubit';

export function initNodePickerDependencies(): void {
  sl.registerFactory(
    nodePickerCubitToken,
    (coin) =>
      new NodePickerCubit(coin, {
        service: sl.get(nodeSelectionServiceToken),
        probe: sl.get(nodeLatencyProbeToken),
        monitor: sl.get(nodeMonitorToken),
      }),
  );
}
