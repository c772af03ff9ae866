import type { BackgroundJob } from '#/platform/jobs/background_jobs';
import type { AccountPhrase, ScriptRange } from '../utxo/account_keys';
import type { AddressScript } from '../utxo/address_script';
import type { SendRequest } from '../utxo/sign_send';
import type { BitcoinCashPath } from './bitcoin_cash_path';

const keys = () => import('./bitcoin_cash_keys');

export const bitcoinCashAccountKeyJob: BackgroundJob<AccountPhrase<BitcoinCashPath>, string> = {
  name: 'bitcoinCashAccountKey',
  load: async () => (await keys()).bitcoinCashAccountKey,
};

export const bitcoinCashFirstAddressJob: BackgroundJob<AccountPhrase<BitcoinCashPath>, string> = {
  name: 'bitcoinCashFirstAddress',
  load: async () => (await keys()).bitcoinCashFirstAddress,
};

export const deriveBitcoinCashScriptsJob: BackgroundJob<ScriptRange<BitcoinCashPath>, AddressScript[]> = {
  name: 'deriveBitcoinCashScripts',
  load: async () => (await keys()).deriveBitcoinCashScripts,
};

export const signBitcoinCashSendJob: BackgroundJob<SendRequest<BitcoinCashPath>, string> = {
  name: 'signBitcoinCashSend',
  load: async () => (await keys()).signBitcoinCashSend,
};
