import { AppLogger } from '../../utils/logger';
import type { DaemonNode } from '../daemon_node';
import { NodeProbeStrategy, type ProbeAnswer } from './node_probe_strategy';
import { withinDeadline } from './within_deadline';

/** What a light-wallet server says of itself, as far as probes need it. */
export interface ZcashServerStatus {
  readonly chainName: string;
  readonly blockHeight: number;
  /** Hexadecimal. */
  readonly consensusBranchId: string;
  /** Milliseconds, as the engine measured them. */
  readonly latency: number;
}

/** Asks through the Zcash engine, which alone speaks the protocol. `timeout` in milliseconds. */
export type ZcashServerProbe = (
  url: string,
  options: { readonly timeout: number },
) => Promise<ZcashServerStatus>;

const defaultLimitMs = 5_000;
const graceMs = 1_000;
const mainnet = 'main';

/** The network upgrade whose rules the wallet knows. */
const upgrade = { lastHeightBefore: 3_543_404, branchId: '77190ad9' };

export class ZcashProbeStrategy extends NodeProbeStrategy {
  protected readonly protocol = 'Zcash';
  readonly #serverStatus: ZcashServerProbe;

  constructor(serverStatus: ZcashServerProbe) {
    super();
    this.#serverStatus = serverStatus;
  }

  protected async ask({ url, address }: DaemonNode, deadline: number | null): Promise<ProbeAnswer> {
    const timeout = deadline ?? defaultLimitMs;
    const status = await withinDeadline(this.#serverStatus(url, { timeout }), timeout + graceMs);
    const { chainName, blockHeight, consensusBranchId, latency } = status;
    if (chainName !== mainnet) {
      AppLogger.w(`Zcash probe: ${address} serves "${chainName}", expected "${mainnet}" — unhealthy`);
      return { latency, height: null, wrongChain: true };
    }
    if (blockHeight > upgrade.lastHeightBefore && isOtherBranch(consensusBranchId)) {
      AppLogger.w(`Zcash probe: ${address} reports branch ${consensusBranchId} past NU7 activation`);
    }
    return { latency, height: blockHeight >= 1 ? blockHeight : null };
  }
}

function isOtherBranch(branchId: string): boolean {
  const normalized = branchId.trim().toLowerCase().replace(/^0x/, '');
  return branchId !== '' && normalized !== upgrade.branchId;
}
