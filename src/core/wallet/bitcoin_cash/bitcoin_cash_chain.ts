import { canonicalBitcoinCashAddress } from '../../address/codecs/canonical_bitcoin_cash_address';
import { CoinType } from '../../coins/coin_type';
import { NetworkException } from '../../error/exceptions';
import { BroadcastUncertainException, TransactionException } from '../../error/transaction_errors';
import { BitcoinCashProtocol } from '../../money/coin_protocol';
import { bitcoinCashMark } from '../../nodes/probes/chain_mark';
import { pathKeyFile } from '../accounts/path_key_file';
import type { UtxoChain } from '../utxo/utxo_chain';
import {
  bitcoinCashAccountKeyJob,
  bitcoinCashFirstAddressJob,
  deriveBitcoinCashScriptsJob,
  signBitcoinCashSendJob,
} from './bitcoin_cash_job';
import { BitcoinCashPath } from './bitcoin_cash_path';
import { bitcoinCashInputSize } from './bitcoin_cash_send_size';
import { cashAddressScript } from './cash_address_script';
import { parseBitcoinCashTransaction } from './parse_bitcoin_cash_transaction';

export const bitcoinCashChain: UtxoChain<BitcoinCashPath> = {
  coin: CoinType.bitcoinCash,
  paths: {
    standard: "BIP44 · m/44'/145'/0'",
    preSplit: "BIP44 · m/44'/0'/0' (Bitcoin's path, from before the 2017 split)",
  },
  pathFromDerivation: BitcoinCashPath.fromDerivation,
  keyFile: pathKeyFile({
    chain: 'bitcoin-cash',
    label: 'Bitcoin Cash',
    entry: 'path',
    paths: BitcoinCashPath,
    firstAddressJob: bitcoinCashFirstAddressJob,
  }),
  mark: bitcoinCashMark,
  balanceOptions: ['exclude_tokens'],
  withoutWitness: (raw) => raw,
  parseTransaction: parseBitcoinCashTransaction,
  scriptOf(address) {
    const canonical = canonicalBitcoinCashAddress(address);
    if (canonical === null) {
      throw new TransactionException('Not a Bitcoin Cash address');
    }
    return cashAddressScript(canonical);
  },
  isSpendable: ({ hasTokens, isImmature }) => !hasTokens && !isImmature,
  inputSizes: { standard: bitcoinCashInputSize, preSplit: bitcoinCashInputSize },
  dustOf: () => BitcoinCashProtocol.dustAtomic,
  dustMessage: (minimum) => `Bitcoin Cash cannot send less than ${minimum} satoshis`,
  sendErrors: {
    refused: (reason) => new TransactionException(`The network refused the Bitcoin Cash send: ${reason}`),
    notSent: (error) => new NetworkException(`The Bitcoin Cash send did not go out: ${error}`),
    uncertain: (txid, error) =>
      new BroadcastUncertainException(`No answer to the Bitcoin Cash send ${txid}: ${error}`),
  },
  accountKeyJob: bitcoinCashAccountKeyJob,
  scriptsJob: deriveBitcoinCashScriptsJob,
  signJob: signBitcoinCashSendJob,
};
