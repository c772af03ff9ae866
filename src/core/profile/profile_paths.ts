import type { Device } from '#/platform/device';
import { token } from '#/toolkit/locator';
import type { ActiveProfile } from './active_profile';
import { ProfileId } from './profile_id';

/** Where the files of each profile lie. */
export class ProfilePaths {
  readonly #activeProfile: ActiveProfile;
  readonly #files: Device['files'];
  readonly #databases: Device['databases'];

  constructor(activeProfile: ActiveProfile, { files, databases }: Pick<Device, 'files' | 'databases'>) {
    this.#activeProfile = activeProfile;
    this.#files = files;
    this.#databases = databases;
  }

  /** The folder of the answered path exists. */
  async contactsFileFor(id: ProfileId): Promise<string> {
    if (ProfileId.isReal(id)) {
      return `${this.#files.folders.applicationSupport}/contacts.json`;
    }
    const folder = this.#profileDir(id);
    await this.#files.makeFolder(folder);
    return `${folder}/contacts.json`;
  }

  databaseFile(): Promise<string> {
    return this.databaseFileFor(this.#activeProfile.id);
  }

  async databaseFileFor(id: ProfileId): Promise<string> {
    const name = ProfileId.isReal(id) ? 'rivevir_ovuvor' : `profile_${requireDecoyId(id)}`;
    return `${this.#files.folders.databases}/${name}.db`;
  }

  async deleteProfileFiles(id: ProfileId): Promise<void> {
    if (ProfileId.isReal(id)) {
      throw new RangeError("the real profile's files are never deleted here");
    }
    const folder = this.#profileDir(id);
    // Left empty, the folder of all decoy profiles would tell that there was one.
    await this.#files.deleteTree((await this.#isOnlyDecoy(id)) ? this.#profilesDir : folder);
    await this.#databases.delete(await this.databaseFileFor(id));
  }

  async #isOnlyDecoy(id: ProfileId): Promise<boolean> {
    const folder = this.#profilesDir;
    return (
      (await this.#files.exists(folder)) && (await this.#files.list(folder)).every(({ name }) => name === id)
    );
  }

  get #profilesDir(): string {
    return `${this.#files.folders.applicationSupport}/profiles`;
  }

  #profileDir(id: ProfileId): string {
    return `${this.#profilesDir}/${requireDecoyId(id)}`;
  }
}

/** An id becomes part of paths, also of those that are deleted with all that lies below. */
function requireDecoyId(id: ProfileId): ProfileId {
  if (!ProfileId.isDecoy(id)) {
    throw new RangeError('not the id of a decoy profile');
  }
  return id;
}

export const profilePathsToken = token<ProfilePaths>('ProfilePaths');
