/*
 * Names the background jobs for Bitcoin's key work and tells how each finds its function. The
 * functions come through a dynamic import, and the other imports are types, so referring to a job
 * doesn't load the key code.
 */
import type { BackgroundJob } from '#/platform/jobs/background_jobs';
import type { AccountPhrase, ScriptRange } from '../utxo/account_keys';
import type { AddressScript } from '../utxo/address_script';
import type { SendRequest } from '../utxo/sign_send';
import type { BitcoinScriptType } from './bitcoin_script_type';

const keys = () => import('./bitcoin_keys');

export const bitcoinAccountKeyJob: BackgroundJob<AccountPhrase<BitcoinScriptType>, string> = {
  name: 'bitcoinAccountKey',
  load: async () => (await keys()).bitcoinAccountKey,
};

export const bitcoinFirstAddressJob: BackgroundJob<AccountPhrase<BitcoinScriptType>, string> = {
  name: 'bitcoinFirstAddress',
  load: async () => (await keys()).bitcoinFirstAddress,
};

/**
 * Works from an account key instead of the phrase, so further addresses can be derived without the
 * mnemonic.
 */
export const deriveBitcoinScriptsJob: BackgroundJob<ScriptRange<BitcoinScriptType>, AddressScript[]> = {
  name: 'deriveBitcoinScripts',
  load: async () => (await keys()).deriveBitcoinScripts,
};

export const signBitcoinSendJob: BackgroundJob<SendRequest<BitcoinScriptType>, string> = {
  name: 'signBitcoinSend',
  load: async () => (await keys()).signBitcoinSend,
};
