/*
 * Wires a SeedCaptureService to its stores and readers over the device, registry and session that
 * newWalletLife gives. The parts share the same files and storage, so what a test writes through
 * the returned object is what the readers find. The add functions put wallets in place, and the
 * prepare hook looks their phrases up when an engine wallet is built. Tests steer the rest by
 * changing the returned payments, profile and session, which the readers hold by reference.
 */
import { CoinType } from '../../../coins/coin_type';
import { secureRandom } from '../../../crypto/secure_random';
import { KeyFile } from '../../../keystore/key_file';
import { keyFiles } from '../../../lifecycle/key_files';
import { newWalletLife } from '../../../lifecycle/testing/new_wallet_life';
import { UnseenWallets } from '../../../lifecycle/unseen/unseen_wallets';
import { ActiveProfile } from '../../../profile/active_profile';
import { SecretGenerator } from '../../../security/secret_generator';
import { WalletKeyMaterial } from '../../../wallet/wallet_key_material';
import { AccountKeyset } from '../../format/account_keyset';
import { BackupKeysetStore } from '../backup_keyset_store';
import { EngineWalletSecretReader } from '../engine_wallet_secret_reader';
import { SeedCaptureService } from '../seed_capture_service';
import { SeedCoverageStore } from '../seed_coverage_store';
import { SeedOutbox } from '../seed_outbox';
import { TempRestoreVerifier } from '../temp_restore_verifier';
import { WalletSeedReader } from '../wallet_seed_reader';

const folder = '/support/cloud_backup';

export type TestSeedCapture = Awaited<ReturnType<typeof newSeedCapture>>;

/** Seed capture in an unlocked app that has its backup on, over engines that do as the test says. */
export async function newSeedCapture() {
  const life = newWalletLife();
  const { build, device, registry, session, storage, walletFactory } = life;
  const { clock, files } = device;
  // Stands for a PIN entry in the present lock generation. Without it the seed reader would leave
  // out the wallets whose phrase only an engine has.
  session.recordPinEntered(session.lockGeneration);
  const profile = new ActiveProfile();
  // A plain mutable object: a test sets the flag later and the reader sees it at its next look.
  const payments = { areUnderWay: false };
  const secrets = new SecretGenerator();
  const wallets = new UnseenWallets({
    files,
    storage,
    secrets,
    offlineWalletFactory: walletFactory,
    engineIdle: async () => {},
    // Throws instead of logging, so that a failed step shows up with its cause and doesn't pass
    // unnoticed.
    logFailure: (failure, error) => {
      throw new Error(failure, { cause: error });
    },
  });
  const secretReader = new EngineWalletSecretReader(device);
  const verifier = new TempRestoreVerifier({ files, clock, secrets, wallets });
  const seedReader = new WalletSeedReader({
    files,
    storage,
    session,
    secretReader,
    verifier,
    wallets,
    profile,
    payments,
    lease: life.repository,
  });
  const keysets = new BackupKeysetStore(storage);
  // Written before the fixture is handed out, so tests start with a keyset in the store.
  await keysets.write(AccountKeyset.generate('ks_1', 1, secureRandom));
  const prepare = () => files.makeFolder(folder);
  const outbox = new SeedOutbox({ files, folder, random: secureRandom, prepare });
  const coverage = new SeedCoverageStore(files, folder);
  // A function, not a value, because tests change the profile after the service is built. A change
  // under way counts as a decoy too.
  const decoyLoaded = () => profile.isDecoy || profile.changing;
  const capture = new SeedCaptureService({
    clock,
    coverage,
    decoyLoaded,
    keysets,
    outbox,
    registry,
    secretReader,
    seedReader,
    verifier,
  });

  /** By wallet. Every engine wallet has the address that belongs to its phrase. */
  const phrases = new Map<string, string>();
  // Runs for engine wallets as they are built and finds the phrase by the path:
  // '/support/wallet_a' gives id 'a'. For an id that isn't in the map the seed is undefined.
  build.prepare = (wallet, { path }) => {
    const seed = phrases.get(path.slice('/support/wallet_'.length));
    wallet.keyMaterial = new WalletKeyMaterial({ seed });
    // A getter, so the address follows the key material the wallet holds when it is asked, even if
    // that is replaced after this hook.
    Object.defineProperty(wallet, 'address', { get: () => `address of ${wallet.keyMaterial.seed}` });
  };

  // Two ids with the same `word` share a phrase, and so an address. By default each id has its
  // own.
  async function addEngineWallet(coin: CoinType, id: string, word = id): Promise<void> {
    phrases.set(id, Array(25).fill(word).join(' '));
    await life.addStored(coin, id);
  }

  // The mnemonic is the same for each wallet, so only the passphrase tells their accounts apart.
  async function addEthereum(id: string, passphrase = ''): Promise<void> {
    await life.addStored(CoinType.ethereum, id);
    const kind = await keyFiles.ethereum?.();
    const password = await storage.readWalletPassword(id);
    // Without a key file kind or a password the wallet is still stored, but gets no key file.
    if (kind && password) {
      const mnemonic = 'legal winner thank year wave sausage worth useful legal winner thank yellow';
      await new KeyFile(files, kind).write(
        { path: `/support/wallet_${id}`, password },
        { mnemonic, passphrase },
      );
    }
  }

  return {
    ...life,
    addEngineWallet,
    addEthereum,
    capture,
    coverage,
    keysets,
    outbox,
    payments,
    phrases,
    profile,
    seedReader,
    /** The wallets' ids with their states. */
    states: async () => Object.fromEntries((await coverage.all()).map(({ key, state }) => [key, state])),
  };
}
