/*
 * Creates and opens the password-sealed file of a wallet, and turns the outcomes that SealedFile
 * reports as plain strings into an EngineRefusal with words for people. Callers get a usable file
 * or an exception, so they have no string to check.
 */
import { EngineRefusal } from '../engine_refusal';
import { type OpenedFile, SealedFile } from '../sealed_file';

/** What a wallet file keeps. */
export interface WalletContent {
  /** Hexadecimal. */
  readonly secret: string;
  /** Up to where the wallet knows the chain. */
  readonly height: number;
  /** Asset ids that the user added. */
  readonly assets: readonly string[];
}

export type WalletFile = SealedFile<WalletContent>;

export async function createWalletFile(
  path: string,
  password: string,
  content: WalletContent,
): Promise<WalletFile> {
  const file = await SealedFile.create(path, password, content);
  if (file === 'taken') {
    throw new EngineRefusal('there is a file already where the new wallet belongs');
  }
  return file;
}

export async function openWalletFile(path: string, password: string): Promise<OpenedFile<WalletContent>> {
  const opened = await SealedFile.open<WalletContent>(path, password);
  // A string is the reason of a failure. All but "missing" end in one message, which doesn't tell
  // a wrong password from damage.
  if (typeof opened === 'string') {
    throw new EngineRefusal(
      opened === 'missing'
        ? 'there is no wallet file'
        : 'the password is wrong, or the wallet file is damaged',
    );
  }
  return opened;
}
