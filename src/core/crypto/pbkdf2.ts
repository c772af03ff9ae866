export interface Pbkdf2Input {
  readonly password: Uint8Array;
  readonly salt: Uint8Array;
  readonly iterations: number;
  /** Of the key, in bytes. */
  readonly length: number;
}

/** PBKDF2 with HMAC over the hash. The browser runs it on threads of its own, so screens go on being drawn. */
export async function pbkdf2(
  hash: 'SHA-256' | 'SHA-512',
  { password, salt, iterations, length }: Pbkdf2Input,
): Promise<Uint8Array> {
  const secret = await crypto.subtle.importKey('raw', password as BufferSource, 'PBKDF2', false, [
    'deriveBits',
  ]);
  const parameters = { name: 'PBKDF2', hash, salt: salt as BufferSource, iterations };
  return new Uint8Array(await crypto.subtle.deriveBits(parameters, secret, length * 8));
}
