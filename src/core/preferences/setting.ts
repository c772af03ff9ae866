import type { Preferences } from '#/platform/preferences/preferences';
import type { CoinType } from '../coins/coin_type';

/** Something that the user can choose. Screens follow it with `useListenable(preferences, setting.read)`. */
export interface Setting<T, Key extends string = string> {
  readonly key: Key;
  /** All that it can be, where that is a list. */
  readonly values: readonly T[] | null;
  readonly read: (preferences: Preferences<Key>) => T;
  /** Null while the user has chosen nothing, or nothing that this version knows. */
  stored(preferences: Preferences<Key>): T | null;
  write(preferences: Preferences<Key>, value: T): Promise<void>;
}

/** The same for all profiles. */
interface DeviceSetting<T, Key extends string> extends Setting<T, Key> {
  readonly owner: 'device';
  readonly travels: boolean;
}

/** Each profile has its own. */
interface ProfileSetting<T, Key extends string> extends Setting<T, Key> {
  readonly owner: 'profile';
  readonly travels: boolean;
}

/** One for each coin, whose name follows the key. Each profile has its own. */
interface CoinSetting<T, Key extends string> {
  readonly owner: 'coin';
  readonly key: Key;
  readonly travels: boolean;
  of(coin: CoinType): Setting<T, `${Key}${string}`>;
}

/** One for each wallet, whose id follows the key. Erased with the wallet. */
interface WalletSetting<T, Key extends string> {
  readonly owner: 'wallet';
  readonly key: Key;
  of(walletId: string): Setting<T, `${Key}${string}`>;
}

interface Rules<T> {
  /** What counts while the user has chosen nothing. */
  readonly otherwise: T;
  /** Whether a backup brings it to the user's other devices. */
  readonly travels: boolean;
}

/** A wallet has another id on each device: what travels of it is a matter of the backup's part about wallets. */
type WalletRules<T> = Omit<Rules<T>, 'travels'>;

export function flag<Key extends string>(key: Key, rules: Rules<boolean>): DeviceSetting<boolean, Key> {
  return { owner: 'device', travels: rules.travels, ...flagAt(key, rules) };
}

export function profileFlag<Key extends string>(
  key: Key,
  rules: Rules<boolean>,
): ProfileSetting<boolean, Key> {
  return { owner: 'profile', travels: rules.travels, ...flagAt(key, rules) };
}

export function choice<T extends string, Key extends string>(
  key: Key,
  values: readonly T[],
  { otherwise, travels }: Rules<NoInfer<T>>,
): DeviceSetting<T, Key> {
  const stored = (preferences: Preferences<Key>) => {
    const text = preferences.getString(key);
    return values.find((value) => value === text) ?? null;
  };
  return {
    owner: 'device',
    travels,
    key,
    values,
    stored,
    read: (preferences) => stored(preferences) ?? otherwise,
    write: (preferences, value) => preferences.setString(key, value),
  };
}

export function text<Key extends string>(key: Key, rules: Rules<string>): DeviceSetting<string, Key> {
  return { owner: 'device', travels: rules.travels, ...textAt(key, rules) };
}

export function coinFlag<Key extends `${string}_`>(
  key: Key,
  rules: Rules<boolean>,
): CoinSetting<boolean, Key> {
  return { owner: 'coin', key, travels: rules.travels, of: ({ name }) => flagAt(`${key}${name}`, rules) };
}

export function walletFlag<Key extends `${string}_`>(
  key: Key,
  rules: WalletRules<boolean>,
): WalletSetting<boolean, Key> {
  return { owner: 'wallet', key, of: (walletId) => flagAt(`${key}${walletId}`, rules) };
}

export function walletText<Key extends `${string}_`>(
  key: Key,
  rules: WalletRules<string>,
): WalletSetting<string, Key> {
  return { owner: 'wallet', key, of: (walletId) => textAt(`${key}${walletId}`, rules) };
}

function flagAt<Key extends string>(key: Key, { otherwise }: WalletRules<boolean>): Setting<boolean, Key> {
  return {
    key,
    values: null,
    stored: (preferences) => preferences.getBool(key),
    read: (preferences) => preferences.getBool(key) ?? otherwise,
    write: (preferences, value) => preferences.setBool(key, value),
  };
}

function textAt<Key extends string>(key: Key, { otherwise }: WalletRules<string>): Setting<string, Key> {
  return {
    key,
    values: null,
    stored: (preferences) => preferences.getString(key),
    read: (preferences) => preferences.getString(key) ?? otherwise,
    write: (preferences, value) => preferences.setString(key, value),
  };
}
