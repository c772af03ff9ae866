import { storedKeys } from '../preferences/stored_keys';
import { ProfileId } from './profile_id';

const { device, ...own } = storedKeys;
const ownKeys = Object.values(own).flat();

/** Under which stored key a profile finds its preferences: "locale" is everyone's, the rest is a profile's own. */
export const ProfileKeyPolicy = {
  /** What the stored keys of all decoy profiles begin with. */
  decoyPrefix: 'profile.',

  profilePrefix(id: ProfileId): string {
    return ProfileId.isReal(id) ? '' : `${ProfileKeyPolicy.decoyPrefix}${id}.`;
  },

  isDeviceKey(key: string): boolean {
    return isAmong(device, key);
  },

  /** Throws for a key that isn't listed: nobody would know whose it is, and when it has to go. */
  storageKey(key: string, id: ProfileId): string {
    if (ProfileKeyPolicy.isDeviceKey(key)) {
      return key;
    }
    if (!isAmong(ownKeys, key)) {
      throw new Error(`The preference "${key}" is missing in stored_keys.ts`);
    }
    return ProfileKeyPolicy.profilePrefix(id) + key;
  },
} as const;

function isAmong(listed: readonly string[], key: string): boolean {
  return listed.some((name) => (name.endsWith('_') ? key.startsWith(name) : key === name));
}
