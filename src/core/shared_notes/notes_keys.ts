/** What everybody who holds a wallet's view key makes of it. */
export class NotesKeys {
  constructor(
    /** Seals the notes. The server never learns it. */
    readonly encKey: Uint8Array,
    /** Names the place at the server where the wallet's notes lie. */
    readonly bucketId: string,
    /** Shows the server that its sender may write there. */
    readonly writeToken: string,
  ) {}

  wipe(): void {
    this.encKey.fill(0);
  }

  toString(): string {
    return 'NotesKeys(redacted)';
  }
}

export function isWipedKey(encKey: Uint8Array): boolean {
  return encKey.every((byte) => byte === 0);
}
