import { accessSync, constants, mkdirSync, readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { appFolders } from '#/platform/files/app_path';
import { StartError } from '../start_error';
import { secretsFile } from './secret_store_service';

/**
 * Makes the folders that the app's paths begin with. Throws a `StartError` where the wallets' files must have been: an
 * empty folder in their place would look as if there had never been a wallet.
 */
export function makeAppFolders(dataFolder: string): void {
  if (!isThere(dataFolder, appFolders.applicationSupport) && hasEntries(dataFolder, secretsFile)) {
    throw new StartError(
      `The folder "support" with the files of your wallets is missing from ${dataFolder}. ${whatToDo}`,
    );
  }
  for (const root of Object.values(appFolders)) {
    mkdirSync(join(dataFolder, root), { recursive: true, mode: 0o700 });
  }
}

/**
 * Throws a `StartError` where the secrets have nothing beside them, as while a folder is restored or synchronised: the
 * app would take it for a new installation, and forget them.
 */
export function refuseSecretsAlone(dataFolder: string): void {
  const { applicationSupport, databases, documents } = appFolders;
  const isEmpty = (folder: string) =>
    !isThere(dataFolder, folder) || readdirSync(join(dataFolder, folder)).length === 0;
  if (
    hasEntries(dataFolder, secretsFile) &&
    !hasEntries(dataFolder, 'preferences.entries') &&
    [applicationSupport, databases, documents].every(isEmpty)
  ) {
    throw new StartError(`Of your wallets only the passwords are in ${dataFolder}. ${whatToDo}`);
  }
}

/**
 * Throws the system's error for what the app could not use: a part may lie on a disk that is read-only, or belong to
 * another user, who started the app once.
 */
export function requireAccess(dataFolder: string): void {
  const { R_OK, W_OK, X_OK } = constants;
  for (const folder of ['', ...Object.values(appFolders)]) {
    accessSync(join(dataFolder, folder), R_OK | W_OK | X_OK);
  }
  for (const name of readdirSync(dataFolder).filter((name) => name.includes('.entries'))) {
    accessSync(join(dataFolder, name), R_OK);
  }
}

const whatToDo =
  'Put the rest back, then start again. If it is lost, name a new folder in RIVEVIR_DATA and restore the wallets from their recovery phrases.';

function isThere(dataFolder: string, name: string): boolean {
  return statSync(join(dataFolder, name), { throwIfNoEntry: false }) !== undefined;
}

function hasEntries(dataFolder: string, file: string): boolean {
  return [file, `${file}.copy`].some((name) => isThere(dataFolder, name));
}
