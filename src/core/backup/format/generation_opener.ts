/*
 * Takes a stored generation through its checks and answers with a verdict in place of an error.
 * `decode` does what needs no key: it compares the digest and the id and makes sure that the bytes
 * are canonical. `open` goes on from there, picks the keyset that the header names, decrypts the
 * sections and validates the payload. The plaintexts are wiped as soon as the payload is decoded,
 * whether that succeeded or not.
 */
import { letPageDraw } from '#/toolkit/let_page_draw';
import { errorType } from '../../utils/error_type';
import type { AccountKeyset } from './account_keyset';
import { BackupCrypto } from './backup_crypto';
import {
  BackupCryptoException,
  BackupFormatException,
  SectionRecordException,
  UnsupportedGenerationException,
} from './backup_exceptions';
import { BackupPayload } from './backup_payload';
import type { GenerationHeader } from './generation/generation_header';
import { openGeneration } from './generation/open_generation';
import { SealedGeneration } from './generation/sealed_generation';

/** An object of the account that should be a generation. */
interface StoredGeneration {
  readonly bytes: Uint8Array;
  /** Under which id it is stored. */
  readonly id: string;
  /** As the account lists it. Null: it doesn't. */
  readonly digest: string | null;
}

/**
 * Passed the checks that need no key; whether its sections can be decrypted is still unknown.
 */
interface DecodedGeneration {
  readonly verdict: 'decoded';
  readonly sealed: SealedGeneration;
  readonly digest: string;
}

interface OpenedGeneration {
  readonly verdict: 'verified';
  readonly header: GenerationHeader;
  readonly payload: BackupPayload;
  readonly digest: string;
}

interface UnusableGeneration {
  /**
   * A generation is 'unsupported' when its format needs a later reader, which shows without a key.
   * It is 'blocked' when it was decrypted but a required section has a schema too new for this
   * app. 'missingKeyset' says that none of the supplied keysets has the header's id.
   */
  readonly verdict: 'corrupt' | 'unsupported' | 'missingKeyset' | 'blocked';
  readonly detail: string;
  /** Null: it isn't even known whose it is. */
  readonly header: GenerationHeader | null;
}

/**
 * Judges what is stored in the account. It never throws: one damaged generation must not keep a device from all others.
 */
export const GenerationOpener = {
  async decode({
    bytes,
    digest: listed,
    id,
  }: StoredGeneration): Promise<DecodedGeneration | UnusableGeneration> {
    const digest = await BackupCrypto.largeSha256Hex(bytes);
    // Without a listed digest there is nothing to compare, and the computed one is used from here
    // on.
    if (listed !== null && listed !== digest) {
      return { verdict: 'corrupt', detail: 'digest differs from listing', header: null };
    }
    let sealed: SealedGeneration;
    try {
      sealed = SealedGeneration.decode(bytes);
    } catch (error) {
      return unusable(error, null);
    }
    const { header } = sealed;
    // The id in the header is the one that the keys are bound to, so an object stored under
    // another id is refused even if it is whole.
    if (header.generationId !== id) {
      return { verdict: 'corrupt', detail: 'header id does not match the stored id', header };
    }
    await letPageDraw();
    // Encodes again what was read and compares the digests. An added space, or a field that
    // `fromJson` doesn't read, is lost on the way and gives another digest. What passes has one
    // digest for both the stored bytes and the content.
    if ((await sealed.digestHex()) !== digest) {
      return { verdict: 'corrupt', detail: 'envelope is not canonical', header };
    }
    return { verdict: 'decoded', sealed, digest };
  },

  async open(
    stored: StoredGeneration,
    keysets: readonly AccountKeyset[],
  ): Promise<OpenedGeneration | UnusableGeneration> {
    const decoded = await GenerationOpener.decode(stored);
    if (decoded.verdict !== 'decoded') {
      return decoded;
    }
    const { digest, sealed } = decoded;
    const { header } = sealed;
    const keyset = keysets.find(({ keysetId }) => keysetId === header.keysetId);
    if (!keyset) {
      return { verdict: 'missingKeyset', detail: `wrapped under keyset ${header.keysetId}`, header };
    }
    try {
      const payload = await payloadOf(sealed, keyset);
      // Gives texts such as "seeds v2" for the detail.
      const blocking = payload.blockedBy.map(({ name, schemaVersion }) => `${name} v${schemaVersion}`);
      if (blocking.length > 0) {
        const detail = `required section(s) need a newer app: ${blocking.join(', ')}`;
        return { verdict: 'blocked', detail, header };
      }
      // Comes after the check for blocking sections, so that a backup which needs a newer app
      // isn't called corrupt.
      payload.validate();
      return { verdict: 'verified', header, payload, digest };
    } catch (error) {
      return unusable(error, header);
    }
  },
};

async function payloadOf(sealed: SealedGeneration, keyset: AccountKeyset): Promise<BackupPayload> {
  const opened = await openGeneration(sealed, keyset);
  try {
    // The `await` is needed: without it the `finally` block would wipe the sections while they may
    // still be decoded.
    return await BackupPayload.fromOpenGeneration(opened);
  } finally {
    opened.dispose();
  }
}

function unusable(error: unknown, header: GenerationHeader | null): UnusableGeneration {
  // Whatever isn't a matter of version counts as corrupt, unexpected errors included.
  const verdict = error instanceof UnsupportedGenerationException ? 'unsupported' : 'corrupt';
  return { verdict, detail: detailOf(error), header };
}

/** Only our own sentences: what others say may quote the content. */
function detailOf(error: unknown): string {
  // `SectionCipher.open` turns a section's failed authentication into a `CorruptSectionException`,
  // so while opening, this type is left to the unwrapping of the data key.
  if (error instanceof BackupCryptoException) {
    return `data key: ${error.message}`;
  }
  const isOurs = error instanceof BackupFormatException || error instanceof SectionRecordException;
  // For a foreign error the detail is what `errorType` gives, without its message.
  return isOurs ? error.message : errorType(error);
}
