/*
 * Measures the opening of a Tron wallet that has 50 tokens, and the reading of one page deep in a
 * long history. `withWallets` starts a practice chain, makes the tokens and passes
 * `withWalletPair` a `create` function, through which the wallets get a history source that is
 * built in memory. The chain is stopped afterwards, even when a measurement throws.
 */
import { tronAddressOf } from '#/core/address/codecs/tron_address';
import { Asset } from '#/core/assets/asset';
import type { KeyFileLocation } from '#/core/keystore/key_file';
import type { TokenWalletServices } from '#/core/wallet/token_wallet_services';
import type { TronHistorySource } from '#/core/wallet/tron/history/tron_history_records';
import { tronTokenAssetId } from '#/core/wallet/tron/tron_token_asset_id';
import { TronWallet } from '#/core/wallet/tron/tron_wallet';
import { TronChain } from '../practice/tron/tron_chain';
import { TronNode } from '../practice/tron/tron_node';
import type { Bench } from './bench';
import { timed } from './timed';
import { timeOpening, type WalletPair, withWalletPair } from './with_wallet_pair';

const tokenCount = 50;
const recordCount = 5_000;

export default [
  {
    name: 'A Tron wallet opened, with the balances of 50 tokens',
    unit: 'ms',
    allowed: 400,
    run: () => withWallets((wallets) => timeOpening(wallets, tokenCount + 1)),
  },
  {
    name: 'A page of Tron activity out of 5,000 transactions and 5,000 token transfers',
    unit: 'ms',
    allowed: 30,
    run: () =>
      withWallets(async ({ first }) => {
        await first.generate();
        // An untimed first page, so that work which only a first read needs stays out of the
        // figure.
        await first.getTransfersPage({ limit: 10, offset: 0 });
        return timed(async () => {
          // Asks for rows 4,000 to 4,009. A short page throws, so a quick but incomplete answer
          // cannot pass as a good time.
          if ((await first.getTransfersPage({ limit: 10, offset: 4_000 })).transfers.length !== 10) {
            throw new Error('Some rows are missing.');
          }
        });
      }),
  },
] satisfies Bench[];

async function withWallets(measure: (wallets: WalletPair<TronWallet>) => Promise<number>): Promise<number> {
  const chain = await TronChain.start();
  const tokens = Array.from({ length: tokenCount }, (_, index) => {
    const contract = addressOf(index);
    return new Asset({
      id: tronTokenAssetId(contract),
      ticker: `T${index}`,
      name: '',
      decimals: 6,
      contract,
    });
  });
  // All records of the history name the first token's contract, both as the receiver of the
  // transactions and as the sender of the token transfers.
  const historySource = longHistory(tokens[0]?.contract ?? '');
  const create = (file: KeyFileLocation, services: TokenWalletServices) =>
    new TronWallet(file, { ...services, apiKey: '', historySource });
  try {
    return await withWalletPair({ node: new TronNode(null, chain), tokens, create }, measure);
  } finally {
    await chain.stop();
  }
}

/** Comes in one page, so that only the wallet's own work is measured. */
function longHistory(contract: string): TronHistorySource {
  // Counts down from 5,000 to 1, so the newest record comes first. At 3,000 ms for each number,
  // times run from 15,000,000 down to 3,000, and each transaction shares its time with one token
  // transfer.
  const numbers = Array.from({ length: recordCount }, (_, index) => recordCount - index);
  return {
    async transactions(owner) {
      const records = numbers.map((number) => ({
        txId: `tx${number}`,
        type: 'TransferContract',
        owner,
        to: contract,
        amount: 1n,
        fee: 0n,
        blockNumber: number,
        timestampMs: number * 3_000,
        isSuccess: true,
        internalIn: new Map(),
      }));
      return { records, fingerprint: null };
    },
    // These come in to the address asked for, while the transactions above go out from it.
    async tokenTransfers(to) {
      const records = numbers.map((number) => ({
        txId: `token${number}`,
        contract,
        type: 'Transfer',
        from: contract,
        to,
        value: 1n,
        timestampMs: number * 3_000,
        symbol: 'T',
        decimals: 6,
      }));
      return { records, fingerprint: null };
    },
  };
}

function addressOf(number: number): string {
  // Twenty bytes, all 7 but the last: index 0 ends in 1, index 49 in 50. One byte has 256 values,
  // so addresses would repeat from number 256 on.
  return tronAddressOf(Uint8Array.from({ length: 20 }, (_, at) => (at === 19 ? number + 1 : 7)));
}
