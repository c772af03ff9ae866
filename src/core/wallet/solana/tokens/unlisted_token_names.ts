/*
 * Collects tokens that show up in activity rows but not among the wallet's tokens, looks up their
 * names in one go and hands each to a callback as an asset. A failed lookup still yields assets,
 * built from the mint address and the decimals in the rows.
 */
import { Asset } from '../../../assets/asset';
import { sanitizeTokenText } from '../../../assets/sanitize_token_text';
import { CoinType } from '../../../coins/coin_type';
import { AppLogger } from '../../../utils/logger';
import type { TokenContractInfo } from '../../token_contract_info';
import { solanaUnlistedTokensOf } from '../history/solana_transfers_of';
import type { SolanaAccess } from '../solana_access';
import type { SolanaTxRow } from '../state/solana_tx_row';
import { describeMints } from './describe_mints';

const mostAtOnce = 20;

/** Finds out the names of tokens that only the activity knows. */
export class UnlistedTokenNames {
  readonly #access: SolanaAccess;
  readonly #onTokenFound: (token: Asset) => void;
  /**
   * Mints are added before the lookup starts and never removed, so overlapping calls don't ask
   * twice and a failed lookup isn't repeated by this object.
   */
  readonly #asked = new Set<string>();

  constructor(access: SolanaAccess, onTokenFound: (token: Asset) => void) {
    this.#access = access;
    this.#onTokenFound = onTokenFound;
  }

  /** Never fails: a token without a name shows its address. */
  async learn(rows: readonly SolanaTxRow[]): Promise<void> {
    const tokens = this.#access.tokens();
    const unlisted = new Map(rows.flatMap((row) => [...solanaUnlistedTokensOf(row, tokens)]));
    // Mints beyond the limit are not marked as asked, so a later call with the same rows takes
    // them up: 45 new mints need three calls, of 20, 20 and 5.
    const unnamed = [...unlisted].filter(([mint]) => !this.#asked.has(mint)).slice(0, mostAtOnce);
    if (unnamed.length === 0) {
      return;
    }
    const mints = unnamed.map(([mint]) => mint);
    for (const mint of mints) {
      this.#asked.add(mint);
    }
    const found = await this.#describe(mints);
    for (const [mint, decimals] of unnamed) {
      this.#onTokenFound(tokenOf(mint, decimals, found.get(mint)));
    }
  }

  async #describe(mints: readonly string[]): Promise<ReadonlyMap<string, TokenContractInfo>> {
    try {
      return await describeMints(await this.#access.rpc(), mints);
    } catch (error) {
      AppLogger.d(`Solana token names unavailable: ${error}`);
      return new Map();
    }
  }
}

function tokenOf(mint: string, decimals: number, found?: TokenContractInfo): Asset {
  // The fallback uses || because cleaning can leave an empty text, which ?? would let through as a
  // ticker.
  const ticker = sanitizeTokenText(found?.symbol ?? null) || `${mint.slice(0, 4)}…`;
  return new Asset({
    id: `solana:${mint}`,
    ticker,
    name: sanitizeTokenText(found?.name ?? null) || ticker,
    decimals: found?.decimals ?? decimals,
    chain: CoinType.solana.name,
    network: 'mainnet',
    contract: mint,
  });
}
