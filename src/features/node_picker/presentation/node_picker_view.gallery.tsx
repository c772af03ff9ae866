/*
 * Shows the node picker with made-up answers and without any service, so that its different rows
 * can be seen side by side. Local state takes the place of the cubit, and taps change it directly.
 */
import { useState } from 'react';
import { DaemonNode } from '#/core/nodes/daemon_node';
import { nodesForCoin } from '#/core/nodes/node_presets';
import { NodeProbeResult } from '#/core/nodes/node_probe_result';
import type { GalleryPageProps } from '#/design_system/gallery/gallery';
import { NodePickerState } from './node_picker_state';
import { NodePickerView } from './node_picker_view';

const customAddresses = ['1.2.3.4:11211', 'a-node-with-a-name-that-nobody-can-remember.at-home.example:8443'];
/**
 * Covers the cases of the badge: 48.7 is good, 149.9 and 150 lie at the edge between good and
 * fair, 1234 is bad and null is unreachable.
 */
const latencies = [48.7, 149.9, 150, 1234, null];
const press = () => {};

/** A tap on a node chooses it. Of the custom ones the first is on another network, and the second has yet to answer. */
export default function ChoosingNode({ coin }: GalleryPageProps) {
  const [state, setState] = useState(() => {
    const presets = nodesForCoin(coin);
    // An address that gives no node is dropped by the empty array.
    const custom = customAddresses.flatMap((address) => DaemonNode.custom(coin, address) ?? []);
    const nodes = [...presets, ...custom];
    const [activeNode] = presets;
    if (!activeNode) {
      throw new Error(`${coin.name} has no nodes`);
    }
    // The last node gets no result and therefore shows as still being asked.
    const results = nodes.slice(0, -1).map((node, index) => {
      const wrongChain = !node.isPreset;
      // Starts over when there are more presets than latencies: the sixth has 48.7 again.
      const latency = wrongChain ? 20 : (latencies[index % latencies.length] ?? null);
      return [node.address, new NodeProbeResult({ node, latency, height: 1, wrongChain })] as const;
    });
    return new NodePickerState({
      activeNode,
      connection: null,
      nodes,
      results: new Map(results),
      isProbing: false,
      isAutomatic: true,
      isPickingFastest: false,
      switchingTo: null,
      typedAddress: '',
    });
  });
  // Refreshing toggles the spinner, and removing a node only marks it as being switched to.
  return (
    <NodePickerView
      coin={coin}
      state={state}
      onBack={press}
      onRefresh={() => setState(state.copyWith({ isProbing: !state.isProbing }))}
      onAutomatic={() => setState(state.copyWith({ isAutomatic: true, isPickingFastest: true }))}
      onSelect={(activeNode) => setState(state.copyWith({ activeNode, isAutomatic: false }))}
      onRemove={(node) => setState(state.copyWith({ switchingTo: node.address }))}
      onType={(typedAddress) => setState(state.copyWith({ typedAddress }))}
      onAdd={press}
    />
  );
}
