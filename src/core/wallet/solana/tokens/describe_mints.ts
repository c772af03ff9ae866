/*
 * Looks up name, symbol and decimals for a list of mints in one batch of calls. It asks for two
 * accounts per mint, the mint itself and its metadata account, and matches the answers to the
 * mints by place. A name embedded in the mint wins, and the metadata account is read only where
 * there is none.
 */
import { isJsonObject } from '../../../utils/json_object';
import type { TokenContractInfo } from '../../token_contract_info';
import { answerValues, chunksOf, parsed } from '../rpc/solana_answers';
import type { SolanaRpc } from '../rpc/solana_rpc';
import { bytesIn } from '../solana_account_state';
import { metadataAddress } from '../solana_derived_addresses';
import { metadataProgram } from '../solana_programs';
import { metaplexNameAndSymbol } from './metaplex_name_and_symbol';
import { SolanaMint } from './solana_mint';

/** What the chain tells of these tokens. An address that is none is left out. */
export async function describeMints(
  rpc: SolanaRpc,
  mints: readonly string[],
): Promise<ReadonlyMap<string, TokenContractInfo>> {
  const pairs = await Promise.all(mints.map(async (mint) => [mint, await metadataAddress(mint)]));
  // Flattening puts a mint at twice its place and its metadata account right after it: the third
  // mint is read from values 4 and 5. The loop below relies on this order.
  const calls = chunksOf(pairs.flat()).map((chunk) => ['getMultipleAccounts', [chunk, parsed]] as const);
  const values = answerValues(await rpc.batch(calls));
  const found = new Map<string, TokenContractInfo>();
  mints.forEach((address, place) => {
    const mint = SolanaMint.fromValue(values[2 * place]);
    if (mint) {
      const names = mint.embeddedMetadata ?? metaplexNames(values[2 * place + 1]);
      const { decimals } = mint;
      found.set(address, {
        isToken: true,
        name: names?.name || null,
        symbol: names?.symbol || null,
        decimals,
      });
    }
  });
  return found;
}

function metaplexNames(value: unknown) {
  return isJsonObject(value) && value.owner === metadataProgram
    ? metaplexNameAndSymbol(bytesIn(value.data))
    : null;
}
