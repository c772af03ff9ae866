import { jsonMember } from '../../utils/json_member';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import type { DaemonNode } from '../daemon_node';
import { isDaemonVersionAtLeast } from './is_daemon_version_at_least';
import { NodeProbeStrategy, type ProbeAnswer } from './node_probe_strategy';
import type { ProbeHttp } from './probe_http';
import { readHeight } from './read_height';

interface DaemonRequirements {
  readonly method: string;
  readonly minimumVersion?: readonly number[];
  /** The index of a hard fork that the daemon has to follow. */
  readonly hardFork?: number;
  /** What the daemon has to call its network, if it names one. */
  readonly network?: string;
}

/** For the daemons of Zano and Monero. */
export class JsonRpcProbeStrategy extends NodeProbeStrategy {
  protected readonly protocol = 'Node';
  readonly #http: ProbeHttp;
  readonly #requirements: DaemonRequirements;

  constructor(http: ProbeHttp, requirements: DaemonRequirements) {
    super();
    this.#http = http;
    this.#requirements = requirements;
  }

  protected async ask(node: DaemonNode, deadline: number | null): Promise<ProbeAnswer> {
    const { method } = this.#requirements;
    const request = { jsonrpc: '2.0', id: '0', method };
    const { latency, json } = await this.#http.post(`${node.url}/json_rpc`, request, deadline);
    const info = jsonMember(json, 'result');
    if (!isJsonObject(info)) {
      return { latency, height: null };
    }
    const wrongChain = this.#isElsewhere(info);
    const isFit = !wrongChain && this.#isVersionFit(info) && this.#followsHardFork(info);
    return { latency, height: isFit ? heightIn(info) : null, wrongChain };
  }

  /**
   * A daemon too old to know the hard fork has stayed behind on a chain of its own, where payments reach nobody. One
   * that knows it and doesn't follow it yet is still catching up.
   */
  #isElsewhere({ is_hardfok_active: active, nettype }: JsonObject): boolean {
    const { hardFork, network } = this.#requirements;
    const lacksHardFork = hardFork !== undefined && Array.isArray(active) && active.length <= hardFork;
    return lacksHardFork || (network !== undefined && typeof nettype === 'string' && nettype !== network);
  }

  #isVersionFit({ version }: JsonObject): boolean {
    const { minimumVersion } = this.#requirements;
    return (
      !minimumVersion || (typeof version === 'string' && isDaemonVersionAtLeast(version, minimumVersion))
    );
  }

  /** The daemon itself writes the field's name so. */
  #followsHardFork({ is_hardfok_active: active }: JsonObject): boolean {
    const { hardFork } = this.#requirements;
    return hardFork === undefined || (Array.isArray(active) && active[hardFork] === true);
  }
}

function heightIn({ height }: JsonObject): number | null {
  return readHeight(typeof height === 'string' && /^\s*\d+\s*$/.test(height) ? Number(height) : height);
}
