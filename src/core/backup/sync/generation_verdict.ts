const verdicts = {
  /** Its envelope is sound. No keyset has opened it yet. */
  decoded: true,
  /** It was opened, and all its records are sound. */
  verified: true,
  /** It can't be read, and is never tried again. */
  corrupt: true,
  /** A later version of the app wrote it, in a newer format. */
  unsupported: true,
  /** This device lacks its keyset. */
  missingKeyset: true,
  /** It has sections that only a later version of the app may leave or change. */
  blocked: true,
  /** The bytes that came weren't those that were uploaded. The next sync asks for them again. */
  unfetched: true,
};

/** What this device found when it read a generation. */
export type GenerationVerdict = keyof typeof verdicts;

/** Anything else counts as not opened yet. */
export function parseGenerationVerdict(value: unknown): GenerationVerdict {
  return typeof value === 'string' && Object.hasOwn(verdicts, value)
    ? (value as GenerationVerdict)
    : 'decoded';
}

/** Whether nothing is known to be wrong with the generation itself, whatever version of the app looks at it. */
export function isSound(verdict: GenerationVerdict): boolean {
  return verdict === 'decoded' || verdict === 'verified' || verdict === 'missingKeyset';
}
