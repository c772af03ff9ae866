import { unfinishedDecoysKey } from '#/core/profile/decoy_profiles';
import { ProfileId } from '#/core/profile/profile_id';
import type { SecureStorage } from '#/core/storage/secure_storage';
import { isJsonObject } from '#/core/utils/json_object';
import { parseJsonOrNull } from '#/core/utils/parse_json_or_null';

/** Wallets of a decoy profile that are being made or erased. */
export interface UnfinishedDecoys {
  readonly profileId: ProfileId;
  /** The profile is made or erased with them. */
  readonly isWholeProfile: boolean;
  readonly walletIds: readonly string[];
  /** Whose biometrics were turned off for the decoy's PIN. Should that open nothing, they come back. */
  readonly biometricsOf?: ProfileId;
}

/** What is read here decides what is erased, so anything unsound reads as nothing. */
export async function readUnfinishedDecoys(
  storage: Pick<SecureStorage, 'read'>,
): Promise<readonly UnfinishedDecoys[]> {
  const stored = parseJsonOrNull((await storage.read(unfinishedDecoysKey)) ?? '[]');
  return Array.isArray(stored) && stored.every(isUnfinished) ? stored : [];
}

/** Without any, nothing may tell that there once was a decoy. */
export function writeUnfinishedDecoys(
  storage: Pick<SecureStorage, 'write' | 'delete'>,
  unfinished: readonly UnfinishedDecoys[],
): Promise<void> {
  return unfinished.length === 0
    ? storage.delete(unfinishedDecoysKey)
    : storage.write(unfinishedDecoysKey, JSON.stringify(unfinished));
}

function isUnfinished(json: unknown): json is UnfinishedDecoys {
  return (
    isJsonObject(json) &&
    ProfileId.isDecoy(String(json.profileId)) &&
    typeof json.isWholeProfile === 'boolean' &&
    Array.isArray(json.walletIds) &&
    json.walletIds.every((id) => typeof id === 'string') &&
    ['string', 'undefined'].includes(typeof json.biometricsOf)
  );
}
