/**
 * The text file that tells people what the folder is, and the app which password it has. Each has a name of its own, because
 * two devices may make one before they have met.
 */
export interface Guide {
  readonly salt: string;
  readonly check: string;
}

const guideName = /^About this backup ([a-z2-7]{16})\.txt$/;

export function guideFile(salt: string): string {
  return `About this backup ${salt}.txt`;
}

/** Null for any other file. */
export function saltOfGuide(name: string): string | null {
  return guideName.exec(name)?.[1] ?? null;
}

/** `madeAt` is for people: clocks differ. */
export function guideText({ check }: Guide, madeAt: Date): string {
  return `This folder holds the cloud backup of your wallets.

Please keep this file and all others here, with their names as they are. They are
sealed, and open only in the wallet app.

A new computer opens them with the password that was set as RIVEVIR_CLOUD_PASSWORD.
Nobody can bring it back when it is lost.

made: ${madeAt.toISOString()}
check: ${check}
`;
}

/** Null while the file has not arrived whole. An editor may have changed how its lines end. */
export function readGuide(salt: string, text: string): Guide | null {
  const check = /^check: ([0-9a-f]{64})\s*$/m.exec(text)?.[1];
  return check ? { salt, check } : null;
}
