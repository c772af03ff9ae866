/*
 * Describes Bitcoin to the shared UTXO wallet code as one object: the key paths, how addresses
 * become scripts, what an input weighs, the smallest output, the errors of a send and the jobs
 * that work with keys. It holds no state, and BitcoinWallet hands it to its base class. Input
 * weights count a witness byte once and any other byte four times, so a bip84 input comes to 4 *
 * 41 + 107 = 271.
 */
import { Address, OutScript } from '@scure/btc-signer';
import { CoinType } from '../../coins/coin_type';
import { NetworkException } from '../../error/exceptions';
import { BroadcastUncertainException, TransactionException } from '../../error/transaction_errors';
import { bitcoinMark } from '../../nodes/probes/chain_mark';
import { pathKeyFile } from '../accounts/path_key_file';
import type { UtxoChain } from '../utxo/utxo_chain';
import { bitcoinDustThreshold } from './bitcoin_dust_threshold';
import {
  bitcoinAccountKeyJob,
  bitcoinFirstAddressJob,
  deriveBitcoinScriptsJob,
  signBitcoinSendJob,
} from './bitcoin_job';
import { BitcoinScriptType } from './bitcoin_script_type';
import { parseBitcoinTransaction } from './parse_bitcoin_transaction';
import { withoutWitness } from './without_witness';

export const bitcoinChain: UtxoChain<BitcoinScriptType> = {
  coin: CoinType.bitcoin,
  paths: {
    bip84: 'BIP84 · Native SegWit (bc1q…)',
    bip49: 'BIP49 · Nested SegWit (3…)',
    bip44: 'BIP44 · Legacy (1…)',
  },
  pathFromDerivation: BitcoinScriptType.fromDerivation,
  keyFile: pathKeyFile({
    chain: 'bitcoin',
    label: 'Bitcoin',
    entry: 'scriptType',
    paths: BitcoinScriptType,
    firstAddressJob: bitcoinFirstAddressJob,
  }),
  mark: bitcoinMark,
  balanceOptions: [],
  withoutWitness,
  parseTransaction: parseBitcoinTransaction,
  // Blanks around a pasted address do no harm. Whatever the decoder throws, be it a bad checksum
  // or an address of a test network, comes out as one kind of exception.
  scriptOf(address) {
    try {
      return OutScript.encode(Address().decode(address.trim()));
    } catch {
      throw new TransactionException('Could not build the Bitcoin transaction: not a Bitcoin address');
    }
  },
  // What others have sent can still be taken back while it is unconfirmed. The wallet's own change can't.
  isSpendable: ({ height, isImmature, script }) => !isImmature && (height > 0 || script.chain === 'change'),
  // Its signature and key, and the place of the coin. A key's hash lies between them in the nested type.
  inputSizes: {
    bip84: { weight: 4 * 41 + 107, hasWitness: true },
    bip49: { weight: 4 * 64 + 107, hasWitness: true },
    bip44: { weight: 4 * 147, hasWitness: false },
  },
  dustOf: bitcoinDustThreshold,
  dustMessage: (minimum) => `Bitcoin cannot send less than ${minimum} sats to this address`,
  sendErrors: {
    refused: (reason) => new TransactionException(`Broadcast failed: ${reason}`),
    notSent: (error) => new NetworkException(`Broadcast failed: ${error}`),
    // The payment may have gone out in spite of the error, so it gets a type of its own that
    // callers can tell from a plain failure.
    uncertain: (_txid, error) => new BroadcastUncertainException(`Broadcast timed out: ${error}`),
  },
  accountKeyJob: bitcoinAccountKeyJob,
  scriptsJob: deriveBitcoinScriptsJob,
  signJob: signBitcoinSendJob,
};
