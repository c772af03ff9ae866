export interface AesGcmInput {
  /** 32 bytes: AES-256. */
  readonly key: Uint8Array;
  /** 12 bytes that were never used with this key before. */
  readonly nonce: Uint8Array;
  /** Not part of the result, but it opens only with the same. */
  readonly associatedData: Uint8Array;
}

/** The ciphertext, followed by the tag of 16 bytes. */
export async function sealAesGcm(data: Uint8Array, input: AesGcmInput): Promise<Uint8Array> {
  const key = await importKey(input, 'encrypt');
  return new Uint8Array(await crypto.subtle.encrypt(parameters(input), key, data as BufferSource));
}

/** Throws an `OperationError` when key, nonce, associated data or ciphertext is another one. */
export async function openAesGcm(sealed: Uint8Array, input: AesGcmInput): Promise<Uint8Array> {
  const key = await importKey(input, 'decrypt');
  return new Uint8Array(await crypto.subtle.decrypt(parameters(input), key, sealed as BufferSource));
}

function importKey({ key }: AesGcmInput, use: KeyUsage): Promise<CryptoKey> {
  return crypto.subtle.importKey('raw', key as BufferSource, 'AES-GCM', false, [use]);
}

function parameters({ nonce, associatedData }: AesGcmInput): AesGcmParams {
  return { name: 'AES-GCM', iv: nonce as BufferSource, additionalData: associatedData as BufferSource };
}
