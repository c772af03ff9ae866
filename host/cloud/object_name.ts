import { base32nopad, utf8 } from '@scure/base';

export type ObjectKind = 'generation' | 'keyset';

/** What the name of a stored file says. A file whose name is none of these is somebody else's. */
export interface ObjectName {
  readonly name: string;
  readonly kind: ObjectKind;
  readonly stableId: string;
  /** SHA-256 in hex of what the app stored. */
  readonly digest: string;
  /** The app's mark for how a generation is written; null for keysets, and where it gave none. */
  readonly format: string | null;
  /** Names the key that a keyset is sealed with. */
  readonly salt: string | null;
}

const generationName = /^generation-([a-z2-7]+)-([0-9a-f]{64})(?:\.v([a-z0-9]{1,8}))?$/;
const keysetName = /^keyset-([a-z2-7]+)-([0-9a-f]{64})-([a-z2-7]+)\.sealed$/;

/**
 * All names of an object have it in them, those of copies that a cloud's program makes too. Ids have letters of both cases,
 * which some file systems don't keep apart.
 */
export function namePrefix(kind: ObjectKind, stableId: string): string {
  return `${kind}-${base32nopad.encode(utf8.decode(stableId)).toLowerCase()}-`;
}

export function generationFile(stableId: string, digest: string, format: string | null): string {
  return `${namePrefix('generation', stableId)}${digest}${format === null ? '' : `.v${format}`}`;
}

export function keysetFile(stableId: string, digest: string, salt: string): string {
  return `${namePrefix('keyset', stableId)}${digest}-${salt}.sealed`;
}

export function readObjectName(name: string): ObjectName | null {
  const [, generationId, generationDigest = '', format = null] = generationName.exec(name) ?? [];
  if (generationId !== undefined) {
    const stableId = readId(generationId);
    return stableId === null
      ? null
      : { name, kind: 'generation', stableId, digest: generationDigest, format, salt: null };
  }
  const [, keysetId = '', digest = '', salt = ''] = keysetName.exec(name) ?? [];
  const stableId = readId(keysetId);
  return stableId === null ? null : { name, kind: 'keyset', stableId, digest, format: null, salt };
}

function readId(text: string): string | null {
  try {
    return utf8.encode(base32nopad.decode(text.toUpperCase())) || null;
  } catch {
    // A stranger's file with a name that is almost like ours.
    return null;
  }
}
