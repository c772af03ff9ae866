/** Gives that many new bytes, which nobody can guess. An argument wherever keys, salts or passwords are made. */
export type SecureRandom = (length: number) => Uint8Array;

export const secureRandom: SecureRandom = (length) => crypto.getRandomValues(new Uint8Array(length));
