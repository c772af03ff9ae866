export interface HkdfInput {
  /** Must be hard to guess by itself: nothing here slows a guesser down. */
  readonly secret: Uint8Array;
  readonly salt: Uint8Array;
  readonly info: Uint8Array;
  /** Of the key, in bytes. */
  readonly length: number;
}

/** HKDF (RFC 5869) with SHA-256. */
export async function hkdfSha256({ secret, salt, info, length }: HkdfInput): Promise<Uint8Array> {
  const key = await crypto.subtle.importKey('raw', secret as BufferSource, 'HKDF', false, ['deriveBits']);
  const parameters = {
    name: 'HKDF',
    hash: 'SHA-256',
    salt: salt as BufferSource,
    info: info as BufferSource,
  };
  return new Uint8Array(await crypto.subtle.deriveBits(parameters, key, length * 8));
}
