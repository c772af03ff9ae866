/*
 * Builds a probe strategy for each coin and hands it the transport it needs. The strategies over
 * HTTP share one `ProbeHttp`, the Electrum ones take the device's sockets, and Zcash gets a
 * function from the caller. Some strategies remember chains per instance, so that memory helps
 * only while the same record is used again.
 */
import type { Device } from '#/platform/device';
import type { CoinName } from '../../coins/coin_type';
import { BitcoinCashProbeStrategy } from './bitcoin_cash_probe_strategy';
import { ElectrumProbeStrategy } from './electrum_probe_strategy';
import { EvmProbeStrategy } from './evm_probe_strategy';
import { JsonRpcProbeStrategy } from './json_rpc_probe_strategy';
import type { NodeProbeStrategy } from './node_probe_strategy';
import { ProbeHttp } from './probe_http';
import { SolanaProbeStrategy } from './solana_probe_strategy';
import { TronProbeStrategy } from './tron_probe_strategy';
import { ZcashProbeStrategy, type ZcashServerProbe } from './zcash_probe_strategy';

interface ProbeSettings {
  /** Empty without one. */
  readonly heliusKey: string;
  readonly zcashServerProbe: ZcashServerProbe;
}

/** How each chain's nodes are asked. */
export function probeStrategies(
  device: Pick<Device, 'http' | 'sockets'>,
  { heliusKey, zcashServerProbe }: ProbeSettings,
): Record<CoinName, NodeProbeStrategy> {
  const http = new ProbeHttp(device.http);
  // For Zano, `hardFork` is an index: a list of seven flags ends before it and means a wrong
  // chain, while eight flags with the last one false mean the right chain without a height yet.
  return {
    zano: new JsonRpcProbeStrategy(http, {
      method: 'getinfo',
      minimumVersion: [2, 2, 3, 608],
      hardFork: 7,
    }),
    monero: new JsonRpcProbeStrategy(http, { method: 'get_info', network: 'mainnet' }),
    bitcoin: new ElectrumProbeStrategy(device.sockets),
    ethereum: new EvmProbeStrategy(http),
    zcash: new ZcashProbeStrategy(zcashServerProbe),
    tron: new TronProbeStrategy(http),
    bitcoinCash: new BitcoinCashProbeStrategy(device.sockets),
    solana: new SolanaProbeStrategy(http, heliusKey),
  };
}
