import { randomBytes } from 'node:crypto';
import { mkdir, readdir, readFile, rename, rm, stat } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { base32nopad } from '@scure/base';
import { ChannelError } from '#/platform/channels/channels';
import { syncFolder, writeDurably } from '../storage/atomic_file';
import { patiently } from '../storage/patiently';
import type { CloudSettings } from './cloud_settings';
import { FolderKeys, isWhole, sha256, usualCost } from './folder_keys';
import { FolderMemory } from './folder_memory';
import { folderTrouble } from './folder_trouble';
import { type Guide, guideFile, guideText, readGuide, saltOfGuide } from './guide_file';
import {
  generationFile,
  keysetFile,
  namePrefix,
  type ObjectKind,
  type ObjectName,
  readObjectName,
} from './object_name';

const folderName = 'Rivevir Ovuvor';

/** Two devices began before their clouds had met, and one of both folders got another name. */
const twinName = /^Rivevir Ovuvor \(.+\)$/;

/** Far more than the app ever stores in one piece. */
const largestFile = 128 * 1024 * 1024;

type Availability = 'available' | 'restricted' | 'temporarilyUnavailable' | 'wrongPassword';

/** What lies in the folder, and the keys that open it. The first one seals. */
interface OpenFolder {
  /** With the folder in which each lies. */
  readonly names: readonly string[];
  readonly keys: readonly [FolderKeys, ...FolderKeys[]];
  /** Another device keeps a backup here whose keys none of these open. */
  readonly hasOtherPassword: boolean;
  /** The folder's own part, as this computer has first seen it: by that the app tells one account from another. */
  readonly accountId: string;
}

interface StoredObject {
  readonly kind: ObjectKind;
  readonly stableId: string;
  readonly digest: string;
  /** Left out for keysets, whose files are longer than what was stored. */
  readonly sizeBytes?: number;
  readonly properties: Readonly<Record<string, string>>;
}

export interface CloudFolderOptions extends CloudSettings {
  /** Names this device's unfinished files, which nobody else may remove. */
  readonly writer: string;
  /** The file in which this computer keeps what it knows of the folder. Left out: it only looks. */
  readonly memory?: string;
  readonly cost?: number;
}

/**
 * The user's cloud account in a folder that some program keeps in step with other devices. It brings files late, in any
 * order and in pieces, and loses one of two that have the same name. So no file ever changes, its name tells what must be in
 * it, and one that differs from its name isn't there yet.
 */
export class CloudFolder {
  readonly #parent: string;
  readonly #path: string;
  readonly #password: string;
  readonly #writer: string;
  readonly #memory: FolderMemory | null;
  readonly #cost: number;
  readonly #keys = new Map<string, Promise<FolderKeys>>();
  readonly #guides = new Map<string, Guide>();
  #cleared = false;

  constructor({ cost = usualCost, folder, memory, password, writer }: CloudFolderOptions) {
    this.#parent = folder;
    this.#path = join(folder, folderName);
    this.#password = password;
    this.#writer = writer;
    this.#memory = memory === undefined ? null : new FolderMemory(memory, folder);
    this.#cost = cost;
  }

  async accountStatus(): Promise<unknown> {
    try {
      const found = await this.#look();
      if (typeof found === 'string') {
        return this.#status(found);
      }
      const { accountId, hasOtherPassword } = found;
      return { ...this.#status('available'), accountId, ...(hasOtherPassword && { hasOtherPassword }) };
    } catch (error) {
      return this.#status(availabilityAfter(error));
    }
  }

  /** Makes the folder's own part, which says that the drive is there. Nothing else does. */
  async authorize(): Promise<unknown> {
    try {
      const found = await this.#look();
      const mayBegin =
        (found === 'temporarilyUnavailable' && (await this.#isThere())) ||
        (found === 'wrongPassword' && (await this.#isUnusedOrOurs()));
      if (mayBegin) {
        await this.#begin();
      }
    } catch (error) {
      return this.#status(availabilityAfter(error));
    }
    return this.accountStatus();
  }

  async put(
    kind: ObjectKind,
    stableId: string,
    bytes: Uint8Array,
    properties: Readonly<Record<string, unknown>>,
  ): Promise<StoredObject> {
    const { names, keys } = await this.#open();
    await this.#clearUnfinished(names);
    const digest = sha256(bytes).toString('hex');
    const format = readFormat(properties.twFormat);
    const [held] = objectsIn(names, keys, kind, stableId);
    if (held && (held.digest !== digest || (await this.#read(held, keys)))) {
      return this.#describe(held);
    }
    const [writing] = keys;
    const [file, content] =
      kind === 'keyset'
        ? [keysetFile(stableId, digest, writing.salt), writing.seal(bytes)]
        : [generationFile(stableId, digest, format), bytes];
    const name = await this.#write(file, content);
    return this.#describe({ name, kind, stableId, digest, format });
  }

  async list(kind: ObjectKind): Promise<readonly StoredObject[]> {
    const { names, keys } = await this.#open();
    const byId = new Map<string, ObjectName>();
    for (const object of objectsIn(names, keys, kind)) {
      if (!byId.has(object.stableId)) {
        byId.set(object.stableId, object);
      }
    }
    return Promise.all([...byId.values()].map((object) => this.#describe(object)));
  }

  async fetch(kind: ObjectKind, stableId: string): Promise<StoredObject & { readonly bytes: Uint8Array }> {
    const { names, keys } = await this.#open();
    const found = objectsIn(names, keys, kind, stableId);
    for (const object of found.filter(({ digest }) => digest === found[0]?.digest)) {
      const bytes = await this.#read(object, keys);
      if (bytes) {
        return { ...(await this.#describe(object)), bytes };
      }
    }
    const reason = found.length === 0 ? 'is not in the folder' : 'has not arrived whole yet';
    throw new ChannelError('not_found', `the ${kind} ${reason}`);
  }

  /** With all copies, which a cloud's program makes of it in a conflict or before it knows all of its bytes. */
  async delete(kind: ObjectKind, stableId: string): Promise<void> {
    const { names } = await this.#open();
    await this.#clearUnfinished(names);
    const prefix = namePrefix(kind, stableId);
    const copies = names.filter((name) => name.includes(prefix)).map((name) => join(this.#parent, name));
    for (const path of copies) {
      await patiently(() => rm(path, { recursive: true, force: true }));
    }
    for (const folder of new Set(copies.map(dirname))) {
      await syncFolder(folder);
    }
  }

  async #open(): Promise<OpenFolder> {
    const found = await this.#look();
    if (found === 'wrongPassword') {
      throw new ChannelError('wrong_password', 'the folder has another password');
    }
    if (found === 'temporarilyUnavailable') {
      throw new ChannelError('offline', 'the folder is not there');
    }
    return found;
  }

  async #look(): Promise<OpenFolder | 'temporarilyUnavailable' | 'wrongPassword'> {
    const names = await this.#readNames();
    const guides = await this.#readGuides(names);
    if (guides.length === 0) {
      return 'temporarilyUnavailable';
    }
    const fitting: FolderKeys[] = [];
    for (const { salt, check } of guides) {
      const keys = await this.#keysOf(salt);
      if (keys.fits(check)) {
        fitting.push(keys);
      }
    }
    const sealed = names.flatMap((name) => objectAt(name)?.salt ?? []);
    const inUse = fitting.filter(({ salt }) => sealed.includes(salt));
    const [first, ...others] = new Set([...inUse, ...fitting]);
    if (!first) {
      return 'wrongPassword';
    }
    const salts = new Set(fitting.map(({ salt }) => salt));
    const hasOtherPassword = sealed.some((salt) => !salts.has(salt));
    const isNew = inUse.length === 0 && !(await this.#hasOpened(salts));
    if (isNew && hasOtherPassword && hasBackup(names)) {
      // Who has nothing here yet takes the password that is in use. Of two in use none is the older one for sure: clocks are
      // wrong, and nobody may lose his own backup to a slip on another computer.
      return 'wrongPassword';
    }
    const place = (await this.#memory?.firstPlace(new Set(inUse.map(({ salt }) => salt)))) ?? this.#parent;
    await this.#remember(inUse);
    return { names, keys: [first, ...others], hasOtherPassword, accountId: join(place, folderName) };
  }

  /** Whether a backup can begin here. */
  async #isThere(): Promise<boolean> {
    return (await isFolder(this.#parent)) && !(await this.#memory?.isDriveGone());
  }

  /** After "Delete backup" nothing needs the old password any more, and of two text files ours may have been thrown away. */
  async #isUnusedOrOurs(): Promise<boolean> {
    return !hasBackup(await this.#readNames()) || (await this.#findOwnSalt()) !== null;
  }

  async #hasOpened(salts: ReadonlySet<string>): Promise<boolean> {
    return (await this.#memory?.opened())?.some((salt) => salts.has(salt)) ?? false;
  }

  async #remember(opened: readonly FolderKeys[]): Promise<void> {
    // The backup itself doesn't wait for a full disk of this computer. The next call tries again.
    await this.#memory?.note(opened.map(({ salt }) => salt)).catch(() => {});
  }

  async #readNames(): Promise<readonly string[]> {
    const twins = (await readNames(this.#parent)).filter((name) => twinName.test(name));
    const folders = await Promise.all(
      [folderName, ...twins].map(async (folder) =>
        (await readNames(join(this.#parent, folder))).map((name) => join(folder, name)),
      ),
    );
    return folders.flat();
  }

  async #readGuides(names: readonly string[]): Promise<readonly Guide[]> {
    const guides: Guide[] = [];
    for (const name of names) {
      const salt = saltOfGuide(basename(name));
      if (salt !== null) {
        const guide = this.#guides.get(salt) ?? readGuide(salt, await this.#readText(name));
        if (guide) {
          this.#guides.set(salt, guide);
          guides.push(guide);
        }
      }
    }
    // Every device seals with the same of two that fit.
    return guides.sort((a, b) => (a.salt < b.salt ? -1 : 1));
  }

  async #begin(): Promise<void> {
    const salt = await this.#saltInUse();
    const { check } = await this.#keysOf(salt);
    const text = guideText({ salt, check }, new Date());
    await this.#write(guideFile(salt), Buffer.from(text));
  }

  /** Keysets that lost their text file must open, or the next new device would take the folder for an empty one. */
  async #saltInUse(): Promise<string> {
    const names = await this.#readNames();
    const salt = await this.#findOwnSalt();
    if (salt === null && hasBackup(names) && (await this.#readSealed(names)).length > 0) {
      throw new ChannelError('wrong_password', 'the folder has another password');
    }
    return salt ?? base32nopad.encode(randomBytes(10)).toLowerCase();
  }

  /** Of a keyset that opens. */
  async #findOwnSalt(): Promise<string | null> {
    for (const { file, salt } of await this.#readSealed(await this.#readNames())) {
      if ((await this.#keysOf(salt)).open(file)) {
        return salt;
      }
    }
    return null;
  }

  /** The keysets that have arrived whole. */
  async #readSealed(
    names: readonly string[],
  ): Promise<readonly { readonly file: Buffer; readonly salt: string }[]> {
    const sealed: { readonly file: Buffer; readonly salt: string }[] = [];
    for (const { name, salt } of names.flatMap((each) => objectAt(each) ?? [])) {
      const file = salt === null ? null : await this.#readFile(name);
      if (salt !== null && file && isWhole(file)) {
        sealed.push({ file, salt });
      }
    }
    return sealed;
  }

  /** Null while its bytes aren't those that its name tells of. */
  async #read({ name, digest, salt }: ObjectName, keys: readonly FolderKeys[]): Promise<Uint8Array | null> {
    const file = await this.#readFile(name);
    const opening = keys.find((each) => each.salt === salt);
    const content = file && opening ? opening.open(file) : file;
    return content && sha256(content).toString('hex') === digest ? content : null;
  }

  /** Null for what is no file, or has gone. */
  async #readFile(name: string): Promise<Buffer | null> {
    const path = join(this.#parent, name);
    try {
      const found = await stat(path);
      return found.isFile() && found.size <= largestFile ? await readFile(path) : null;
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') {
        return null;
      }
      throw error;
    }
  }

  async #readText(name: string): Promise<string> {
    return (await this.#readFile(name))?.toString('utf8') ?? '';
  }

  async #describe({ name, kind, stableId, digest, format }: Omit<ObjectName, 'salt'>): Promise<StoredObject> {
    const found = kind === 'generation' ? await stat(join(this.#parent, name)).catch(() => null) : null;
    const size = found && { sizeBytes: found.size };
    return { kind, stableId, digest, ...size, properties: format === null ? {} : { twFormat: format } };
  }

  /** A file gets its name when all of it is there. Gives it with the folder. */
  async #write(name: string, content: Uint8Array): Promise<string> {
    await mkdir(this.#path, { mode: 0o700 }).catch((error: NodeJS.ErrnoException) => {
      if (error.code !== 'EEXIST') {
        throw error;
      }
    });
    const unfinished = join(this.#path, `${this.#writer}-${randomBytes(6).toString('hex')}.tmp`);
    try {
      await writeDurably(unfinished, content);
      await patiently(() => rename(unfinished, join(this.#path, name)));
    } catch (error) {
      // The first failure is the one to report.
      await rm(unfinished, { force: true }).catch(() => {});
      throw error;
    }
    await syncFolder(this.#path);
    return join(folderName, name);
  }

  /** What was left behind when this device's host was killed. */
  async #clearUnfinished(names: readonly string[]): Promise<void> {
    if (!this.#cleared) {
      this.#cleared = true;
      for (const name of names) {
        if (basename(name).startsWith(`${this.#writer}-`) && name.endsWith('.tmp')) {
          await patiently(() => rm(join(this.#parent, name), { force: true }));
        }
      }
    }
  }

  #keysOf(salt: string): Promise<FolderKeys> {
    const known = this.#keys.get(salt);
    if (known) {
      return known;
    }
    const keys = FolderKeys.derive(this.#password, salt, this.#cost);
    this.#keys.set(salt, keys);
    keys.catch(() => this.#keys.delete(salt));
    return keys;
  }

  #status(status: Availability): object {
    return { provider: 'drive', status, accountId: this.#path, accountLabel: this.#path };
  }
}

function availabilityAfter(error: unknown): Availability {
  const trouble = folderTrouble(error);
  if (!(trouble instanceof ChannelError)) {
    throw error;
  }
  if (trouble.code === 'wrong_password') {
    return 'wrongPassword';
  }
  return trouble.code === 'restricted' ? 'restricted' : 'temporarilyUnavailable';
}

/** In the order of their names, so that every call means the same one of two with the same id. */
function objectsIn(
  names: readonly string[],
  keys: readonly FolderKeys[],
  kind: ObjectKind,
  stableId: string | null = null,
): readonly ObjectName[] {
  const salts = new Set(keys.map(({ salt }) => salt));
  const prefix = stableId === null ? `${kind}-` : namePrefix(kind, stableId);
  return names
    .filter((name) => basename(name).startsWith(prefix))
    .map(objectAt)
    .filter((object) => object !== null)
    .filter(({ salt }) => salt === null || salts.has(salt));
}

/** Keys alone guard nothing: those of a slip in the password may outlive a backup that was deleted. */
function hasBackup(names: readonly string[]): boolean {
  return names.some((name) => objectAt(name)?.kind === 'generation');
}

/** `name` has the folder in it. */
function objectAt(name: string): ObjectName | null {
  const object = readObjectName(basename(name));
  return object && { ...object, name };
}

function readFormat(value: unknown): string | null {
  return typeof value === 'string' && /^[a-z0-9]{1,8}$/.test(value) ? value : null;
}

/** None for what is no folder. */
async function readNames(path: string): Promise<readonly string[]> {
  try {
    return (await readdir(path)).sort();
  } catch (error) {
    if (['ENOENT', 'ENOTDIR'].includes((error as NodeJS.ErrnoException).code ?? '')) {
      return [];
    }
    throw error;
  }
}

async function isFolder(path: string): Promise<boolean> {
  return (await stat(path)).isDirectory();
}
