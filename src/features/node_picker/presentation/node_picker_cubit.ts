/*
 * Keeps the state of the node picker in step with the selection service and the node monitor, and
 * carries out what the user asks for. Selecting, adding, removing and going automatic all pass
 * through one gate that admits a single action, turns errors into a sentence and reads the choice
 * afresh at the end. Probing runs beside that gate and is ordered by rounds instead. The service
 * holds the truth about the choice, so the state is a copy that is refreshed whenever either
 * source reports a change.
 */
import type { CoinType } from '#/core/coins/coin_type';
import type { DaemonNode } from '#/core/nodes/daemon_node';
import type { NodeLatencyProbe } from '#/core/nodes/node_latency_probe';
import { NodeProbeResult } from '#/core/nodes/node_probe_result';
import type { NodeSelectionService } from '#/core/nodes/node_selection_service';
import type { NodeConnection } from '#/core/session/node_connection';
import type { NodeMonitor } from '#/core/session/node_monitor';
import { AppLogger } from '#/core/utils/logger';
import { NodeMessages } from '#/l10n/node_messages';
import { NodePickerMessages } from '#/l10n/node_picker_messages';
import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { token } from '#/toolkit/locator';
import { NodePickerState } from './node_picker_state';

interface NodePickerServices {
  readonly service: NodeSelectionService;
  /**
   * Only this one method is used, so any object that has it will do.
   */
  readonly probe: Pick<NodeLatencyProbe, 'probe'>;
  readonly monitor: NodeMonitor;
}

/**
 * Which node the wallets of a coin use, and how fast each one answers. What the user does here is done one at a time:
 * anything else that is tapped meanwhile does nothing. Each gives the sentence to show, or null when there is none.
 */
export class NodePickerCubit extends Cubit<NodePickerState> {
  readonly #coin: CoinType;
  readonly #service: NodeSelectionService;
  readonly #probe: NodePickerServices['probe'];
  readonly #monitor: NodeMonitor;
  readonly #stopListening: readonly Cancel[];
  /**
   * Tested and set in #change without an await in between, so two taps can't both get through.
   */
  #isChanging = false;
  /** Answers of an earlier round count no more. */
  #round = Symbol('no round');

  constructor(coin: CoinType, { service, probe, monitor }: NodePickerServices) {
    super(
      new NodePickerState({
        activeNode: service.activeNode(coin),
        connection: connectionOf(coin, monitor),
        nodes: service.allNodes(coin),
        results: new Map(),
        isProbing: false,
        isAutomatic: service.selectionSource(coin) === 'auto',
        isPickingFastest: false,
        switchingTo: null,
        typedAddress: '',
      }),
    );
    this.#coin = coin;
    this.#service = service;
    this.#probe = probe;
    this.#monitor = monitor;
    // Changes to another coin's node are filtered out here. The monitor needs no such filter,
    // because connectionOf drops a connection of another coin.
    this.#stopListening = [
      service.activeNodeChanges.listen((node) => node.coin === coin && this.#readChoice()),
      monitor.addListener(() => this.#readChoice()),
    ];
  }

  /**
   * Work under way isn't cancelled by this, which is why addTyped looks at isClosed after its
   * probe.
   */
  override close(): void {
    for (const stop of this.#stopListening) {
      stop();
    }
    super.close();
  }

  /** Each answer shows as soon as it is there: one dead node must not keep the others waiting. */
  async probeAll(): Promise<void> {
    // Each symbol is unique even with the same description. It must be in place before the nodes
    // are measured, because #measure notes the round as it starts.
    const round = Symbol('round');
    this.#round = round;
    this.emit(this.state.copyWith({ isProbing: true, results: new Map() }));
    // Not awaited, so a slow comparison doesn't prolong the round.
    void this.#monitor.compareNow();
    // A failed probe comes back as a result, so it can't end this wait before the other nodes have
    // answered.
    await Promise.all(this.state.nodes.map((node) => this.#measure(node)));
    // A round that was overtaken leaves the flag alone, since the newer one is still running.
    if (round === this.#round) {
      this.emit(this.state.copyWith({ isProbing: false }));
    }
  }

  /**
   * Stays outside #change, so the field can be edited while a switch is under way.
   */
  type(typedAddress: string): void {
    this.emit(this.state.copyWith({ typedAddress }));
  }

  async select(node: DaemonNode): Promise<string | null> {
    // Undefined as long as the node hasn't answered in this round. It is then tried like any
    // other.
    const isOnOtherNetwork = this.state.results.get(node.address)?.wrongChain;
    return this.#change(async () =>
      isOnOtherNetwork ? NodePickerMessages.serverOnWrongNetwork : this.#switchTo(node),
    );
  }

  selectAutomatic(): Promise<string | null> {
    return this.#change(async () => {
      // Shown before the service has done it. If it fails, the #readChoice at the end of #change
      // puts the real mode back.
      this.emit(this.state.copyWith({ isAutomatic: true, isPickingFastest: true }));
      await this.#service.selectAutomaticMode(this.#coin);
      return this.#nowUsing();
    });
  }

  /** Uses the node that was typed, unless it is on another network: then nothing of it stays. */
  addTyped(): Promise<string | null> {
    return this.#change(async () => {
      const node = await this.#service.addCustomNode(this.#coin, this.state.typedAddress);
      if (!node) {
        // The field is left as it is, so the user can correct the address.
        return NodePickerMessages.invalidAddress;
      }
      this.emit(this.state.copyWith({ typedAddress: '', switchingTo: node.address }));
      // Brings the new node into the list, so that its row is there while it is being asked.
      this.#readChoice();
      const { wrongChain } = await this.#measure(node);
      if (!wrongChain) {
        // Who left meanwhile may have chosen another one since.
        return this.isClosed ? null : this.#switchTo(node);
      }
      // A preset whose address was typed isn't the user's to remove, so it stays in the list.
      if (!node.isPreset) {
        await this.#service.removeCustomNode(this.#coin, node);
        this.#forgetResult(node);
      }
      return NodePickerMessages.serverOnWrongNetwork;
    });
  }

  remove(node: DaemonNode): Promise<string | null> {
    return this.#change(async () => {
      await this.#service.removeCustomNode(this.#coin, node);
      this.#forgetResult(node);
      return NodeMessages.nodePickerCustomRemoved(node.label);
    });
  }

  async #change(work: () => Promise<string | null>): Promise<string | null> {
    // Stands before the try on purpose: a refused call must not run the finally block, which would
    // open the gate and clear the spinner of the action still running.
    if (this.#isChanging) {
      return null;
    }
    this.#isChanging = true;
    try {
      // The await is needed. Without it a rejection would pass by the catch, and the finally block
      // would run before the work is done.
      return await work();
    } catch (error) {
      AppLogger.e(`Node picker: the ${this.#coin.name} node could not be changed`, error);
      return NodeMessages.nodeSwitchFailed(this.#nodeInUse.label);
    } finally {
      this.#isChanging = false;
      this.emit(this.state.copyWith({ switchingTo: null, isPickingFastest: false }));
      this.#readChoice();
    }
  }

  async #switchTo(node: DaemonNode): Promise<string> {
    this.emit(this.state.copyWith({ switchingTo: node.address }));
    const outcome = await this.#service.selectNode(node);
    // Every outcome but 'failed' counts as a switch, and the label is then read from the service.
    return outcome === 'failed' ? NodeMessages.nodeSwitchFailed(this.#nodeInUse.label) : this.#nowUsing();
  }

  /**
   * Follows the same rule as nodeInUse in the state, but asks the services directly, so it also
   * holds before the next emit.
   */
  get #nodeInUse(): DaemonNode {
    return connectionOf(this.#coin, this.#monitor)?.node ?? this.#service.activeNode(this.#coin);
  }

  #nowUsing(): string {
    return NodeMessages.nodeSwitched(this.#service.activeNode(this.#coin).label);
  }

  async #measure(node: DaemonNode): Promise<NodeProbeResult> {
    // Noted before the await, to be compared with the round that is current when the answer
    // arrives.
    const round = this.#round;
    const result = await this.#ask(node);
    if (round === this.#round) {
      // Reads the state after the await and copies its map, so answers that came in meanwhile are
      // kept. The result is returned even when its round is over, because addTyped still has to
      // judge it.
      this.emit(this.state.copyWith({ results: new Map(this.state.results).set(node.address, result) }));
    }
    return result;
  }

  async #ask(node: DaemonNode): Promise<NodeProbeResult> {
    try {
      return await this.#probe.probe(node);
    } catch (error) {
      AppLogger.w(`Node picker: ${node.address} could not be asked: ${error}`);
      // Without a latency the node is shown as unreachable and sorted to the end.
      return new NodeProbeResult({ node, latency: null, height: null, wrongChain: false });
    }
  }

  /**
   * The results are also compared with each other to find nodes that lack blocks, so that of a
   * removed node must not linger among them.
   */
  #forgetResult({ address }: DaemonNode): void {
    const results = new Map(this.state.results);
    results.delete(address);
    this.emit(this.state.copyWith({ results }));
  }

  /** The wallet can leave a node by itself too. */
  #readChoice(): void {
    this.emit(
      this.state.copyWith({
        activeNode: this.#service.activeNode(this.#coin),
        connection: connectionOf(this.#coin, this.#monitor),
        nodes: this.#service.allNodes(this.#coin),
        isAutomatic: this.#service.selectionSource(this.#coin) === 'auto',
      }),
    );
  }
}

/**
 * Without a connection the comparison is with undefined, which gives null as well.
 */
function connectionOf(coin: CoinType, { connection }: NodeMonitor): NodeConnection | null {
  return connection?.node.coin === coin ? connection : null;
}

/**
 * Whoever asks for a picker has to pass the coin along.
 */
export const nodePickerCubitToken = token<NodePickerCubit, CoinType>('NodePickerCubit');
