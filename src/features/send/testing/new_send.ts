import { AliasResolution } from '#/core/aliases/alias_service';
import { AssetRegistry } from '#/core/assets/asset_registry';
import { AssetVisibilityService } from '#/core/assets/asset_visibility_service';
import type { CoinType } from '#/core/coins/coin_type';
import type { SentRecipientRow } from '#/core/database/sent_recipients_data_source';
import { ok } from '#/core/error/result';
import type { SaveNoteParams } from '#/core/notes/save_note_params';
import { BuildTransfer } from '#/core/payments/build_transfer';
import { SendRepositoryImpl } from '#/core/payments/send_repository_impl';
import { SubmitTransfer } from '#/core/payments/submit_transfer';
import { newPayment } from '#/core/payments/testing/new_payment';
import { UnfinishedPaymentStore } from '#/core/payments/unfinished_payment_store';
import type { UsdPrices } from '#/core/prices/price_service';
import { ActiveProfile } from '#/core/profile/active_profile';
import { ScreenSession } from '#/core/session/screen_session';
import { SessionEngineOps } from '#/core/session/session_engine_ops';
import { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { sharedNotesOff } from '#/core/shared_notes/testing/shared_notes_off';
import { FakeLifecycleWallet } from '#/core/wallet/testing/fake_lifecycle_wallet';
import { GetBalances } from '#/core/wallet_data/get_balances';
import { GetTransactions } from '#/core/wallet_data/get_transactions';
import { HistoryRepositoryImpl } from '#/core/wallet_data/history_repository_impl';
import { createFakeDevice } from '#/platform/fake_device';
import { PaymentRecords } from '../domain/payment_records';
import { ValidateAddress } from '../domain/validate_address';
import { SendBloc } from '../presentation/send_bloc';

const walletId = 'wallet';

/** An open wallet of the coin over a device in memory, and the state holders of its send screen. */
export function newSend(coin: CoinType) {
  const { clock, preferences } = createFakeDevice();
  const sessions = new WalletSessionManager();
  const wallet = FakeLifecycleWallet.opened(coin);
  // The manager gets the same wallet object and id that open() later hands to the ScreenSession,
  // so both speak of one wallet.
  sessions.begin(walletId, wallet);

  const profile = new ActiveProfile();
  // This one goes to the caller and not to the bloc. It shares its preferences with the payment
  // parts.
  const unfinished = new UnfinishedPaymentStore(preferences);
  const usdPrices = new Map<string, number>();
  const prices = {
    // Every call hands out a copy, so a price set later shows up with the next call and doesn't
    // change a result that was already given.
    usdPrices: async (): Promise<UsdPrices> => new Map(usdPrices),
    // Empty even when the test has filled the map: prices arrive by the asynchronous call alone.
    cachedUsdPrices: (): UsdPrices => new Map(),
  };
  /** By alias: the address, also one that takes its time, or what the service throws. */
  const aliases = new Map<string, string | Promise<string> | Error>();
  const notes: SaveNoteParams[] = [];
  const recipients: SentRecipientRow[] = [];
  const engine = new SessionEngineOps(sessions);
  const repository = new SendRepositoryImpl(engine);
  // Transfers that the history would put into its cache are dropped.
  const history = new HistoryRepositoryImpl({
    engine,
    cache: { upsertTransfers: async () => {} },
    session: sessions,
    clock,
  });

  /** What people read who have left the screen. */
  const told: string[] = [];

  // Wallet, preferences and recorded arrays outlive the bloc, so a test can leave the screen and
  // open it again over what was stored.
  const open = () => {
    const session = new ScreenSession(walletId, wallet, sessions);
    return new SendBloc({
      session,
      payment: newPayment(sessions, { preferences, profile, session, told }),
      repository,
      validateAddress: new ValidateAddress(repository),
      buildTransfer: new BuildTransfer(),
      submitTransfer: new SubmitTransfer(repository),
      aliases: {
        resolveAlias: async (alias) => {
          // The await takes a plain string and a promise alike, so a test can hold an answer back.
          // An alias that isn't in the map gives undefined and ends as not found.
          const found = await aliases.get(alias);
          // An Error lies in the map as a plain value and is thrown at the lookup. A rejected
          // promise put there beforehand could count as unhandled before anyone asks.
          if (found instanceof Error) {
            throw found;
          }
          return found ? AliasResolution.found(found) : AliasResolution.notFound('Alias not found');
        },
      },
      getBalances: new GetBalances(wallet, new AssetRegistry(preferences)),
      getTransactions: new GetTransactions(history),
      visibility: new AssetVisibilityService(preferences),
      prices,
      sharedNotes: sharedNotesOff,
      records: new PaymentRecords(walletId, {
        recipients: { remember: async (row) => void recipients.push(row) },
        saveNote: {
          call: async (params) => {
            notes.push(params);
            return ok();
          },
        },
      }),
      clock,
      preferences,
    });
  };
  // These are the live objects: an alias or price that is set after open() still counts for the
  // next lookup.
  return {
    aliases,
    clock,
    notes,
    open,
    preferences,
    profile,
    recipients,
    sessions,
    unfinished,
    usdPrices,
    prices,
    told,
    wallet,
    walletId,
  };
}
