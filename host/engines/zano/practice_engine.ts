/*
 * Builds the table of entry points through which the host drives one ledger and one wallet slot.
 * Each entry hands its work to `answers`, at once or in turn, and the work reaches the open wallet
 * through `slot`; the `invoke` method is passed on together with both. The settings are shared by
 * way of functions, so `configure` takes effect without anything being built anew.
 */
import { randomBytes } from 'node:crypto';
import type { CreateEngine } from '../engine';
import { EngineRefusal } from '../engine_refusal';
import { CallAnswers } from './call_answers';
import { describeWallet } from './describe_wallet';
import { invokeMethod } from './invoke_method';
import { Ledger } from './ledger';
import { ledgerPath } from './ledger_path';
import type { PracticeSettings } from './practice_settings';
import { readRecoveryPhrase, writeRecoveryPhrase } from './recovery_phrase';
import { WalletSlot } from './wallet_slot';

const done = { return_code: 'OK' };

/**
 * Answers as the real engine does, over a ledger on this computer: nothing in it is worth anything. It holds one
 * wallet. Wallet calls run one after the other and wait while a long refresh goes on; the status is always to be had.
 */
export const createPracticeEngine: CreateEngine = ({ resolvePath, emit, settings: first }) => {
  // `configure` replaces this variable, and the functions below read it at each use. Handing over
  // the object itself would freeze the first settings.
  let settings: PracticeSettings = first;
  const ledger = new Ledger(resolvePath(ledgerPath), () => settings.blockTime);
  const slot = new WalletSlot(ledger, () => settings);
  const answers = new CallAnswers(
    () => settings,
    (text) => emit('engine.trouble', text),
  );

  return {
    methods: {
      ZANO_PlainWallet_init: () =>
        answers.atOnce('ZANO_PlainWallet_init', () =>
          slot.initialize() ? done : { return_code: 'ALREADY_EXISTS' },
        ),
      ZANO_PlainWallet_generate: (path: string, password: string) =>
        answers.inTurn('ZANO_PlainWallet_generate', async () => {
          const secret = randomBytes(32);
          // A secret drawn just now can't have coins in earlier blocks, so the present height goes
          // with it. A restored wallet gets 0 instead, as its coins may lie in any block.
          const handle = await slot.create(resolvePath(path), password, secret, await ledger.height());
          return { wallet_id: handle, seed: await writeRecoveryPhrase(secret, '') };
        }),
      ZANO_PlainWallet_restore: (phrase: string, path: string, password: string, seedPassword: string) =>
        answers.inTurn('ZANO_PlainWallet_restore', async () => {
          const secret = await readRecoveryPhrase(phrase, seedPassword);
          return { wallet_id: await slot.create(resolvePath(path), password, secret, 0) };
        }),
      ZANO_PlainWallet_open: (path: string, password: string) =>
        answers.inTurn('ZANO_PlainWallet_open', async () => ({
          wallet_id: await slot.open(resolvePath(path), password),
        })),
      ZANO_PlainWallet_closeWallet: (handle: number) =>
        answers.inTurn('ZANO_PlainWallet_closeWallet', async () => {
          await slot.close(handle);
          return done;
        }),
      ZANO_PlainWallet_reset() {
        // Stays outside the turn: placed inside, it would wait for the calls ahead, such as a
        // refresh that holds the turn.
        answers.reset();
        return answers.inTurn('ZANO_PlainWallet_reset', () => {
          slot.reset();
          return done;
        });
      },
      ZANO_PlainWallet_getWalletInfo: (handle: number) =>
        answers.inTurn('ZANO_PlainWallet_getWalletInfo', async (reset) =>
          describeWallet(await slot.refreshedWallet(handle, reset)),
        ),
      // Takes no turn, so that progress can be read while a refresh holds up the wallet calls.
      ZANO_PlainWallet_getWalletStatus: (handle: number) =>
        answers.atOnce('ZANO_PlainWallet_getWalletStatus', async () => {
          const { scan } = await slot.wallet(handle);
          // The order matters: members from the settings come last and win over those of the scan.
          // An unset `status` adds nothing.
          return { ...scan.status, ...settings.status };
        }),
      ZANO_PlainWallet_getConnectivityStatus: () =>
        answers.atOnce('ZANO_PlainWallet_getConnectivityStatus', () => ({ is_online: slot.isConnected })),
      ZANO_PlainWallet_syncCall(method: string, handle: number, params: string) {
        if (method === 'invoke') {
          return invokeMethod(slot, answers, handle, params);
        }
        // Goes by the inner method's name, so a delay or reply set for "run_wallet" applies here,
        // not one set for the entry point.
        return answers.atOnce(method, async () => {
          const { scan } = await slot.wallet(handle);
          if (method === 'reset_connection_url') {
            scan.bind(params);
          } else if (method === 'run_wallet') {
            scan.run();
          } else {
            throw new EngineRefusal(`there is no synchronous call "${method}"`);
          }
          return done;
        });
      },
    },
    configure(changed) {
      // Replaces the settings as a whole; a member that the new ones leave out is unset, not kept.
      settings = changed;
    },
    async close() {
      // Comes before the save, which takes its turn behind earlier wallet calls and so writes what
      // they left.
      answers.reset();
      await answers.inTurn('close', async () => {
        await slot.save();
        return done;
      });
    },
  };
};
