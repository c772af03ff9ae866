import { Env } from '#/config/env';
import { heliusNode, type PresetNode, presetNodes } from '#/config/preset_nodes';
import { CoinType } from '../coins/coin_type';
import { readNodeAddress } from './read_node_address';

/** The coin's presets as they are configured: a setting such as "BTC_NODES" takes the place of the whole list. */
export function presetsOf(coin: CoinType): readonly PresetNode[] {
  const configured = Env.optional(`${coin.ticker}_NODES`, '')
    .split(/[\s,]+/)
    .flatMap((text) => readNodeAddress(text) ?? [])
    .map((node) => ({ ...node, label: node.address, countryCode: null, region: null }));
  if (configured.length > 0) {
    return configured;
  }
  const presets = presetNodes[coin.name];
  return coin === CoinType.solana && Env.heliusApiKey ? [...presets, heliusNode] : presets;
}
