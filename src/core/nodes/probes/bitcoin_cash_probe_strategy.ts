/*
 * Probes as its parent does, but a server passes only if it has both marked blocks.
 */
import { bitcoinCashMark } from './chain_mark';
import { ElectrumProbeStrategy } from './electrum_probe_strategy';

export class BitcoinCashProbeStrategy extends ElectrumProbeStrategy {
  protected override readonly protocol = 'Bitcoin Cash';
  protected override readonly mark = bitcoinCashMark;
}
