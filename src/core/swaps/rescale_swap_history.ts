import type { AppPreferences } from '../preferences/stored_keys';
import { errorType } from '../utils/error_type';
import { isJsonObject } from '../utils/json_object';
import { AppLogger } from '../utils/logger';
import { parseJsonOrNull } from '../utils/parse_json_or_null';
import { writeJson } from '../utils/write_json';

/** Amounts once had 18 places. By what power of ten those of an asset are to be divided, and what says that they were. */
const migrations = [
  { flag: 'swap_history_btc_scale_v2', powers: { 'BTC:BTC': 10 } },
  { flag: 'swap_history_eth_token_scale_v1', powers: { 'USDT:ETH': 12, 'USDC:ETH': 12 } },
  { flag: 'swap_history_zec_scale_v1', powers: { 'ZEC:ZEC': 10 } },
  { flag: 'swap_history_tron_scale_v1', powers: { 'TRX:TRX': 12, 'USDT:TRX': 12 } },
  { flag: 'swap_history_bch_scale_v1', powers: { 'BCH:BCH': 10 } },
  { flag: 'swap_history_sol_scale_v1', powers: { 'SOL:SOL': 9, 'USDC:SOL': 12 } },
] as const;

const historyKey = 'swap_history_v1';
/** The old text and the flags that it had, for as long as the new one may be there without its flags. */
const beforeKey = 'swap_history_before_rescale_v1';

/**
 * Brings a stored history into the units of today, once. Reads show that at once. The writes begin together and reach the
 * disk in this order, so that after a kill at any point the next call divides the old amounts, and never the new ones.
 */
export function rescaleSwapHistory(preferences: AppPreferences): void {
  const left = migrations.filter(({ flag }) => !preferences.getBool(flag));
  const before = preferences.getStringList(beforeKey);
  if (left.length === 0 && !before) {
    return;
  }
  const writes: Promise<void>[] = [];
  if (left.length > 0) {
    const isDone = ({ flag }: (typeof migrations)[number]) => preferences.getBool(flag);
    const [text = '', ...done] = before ?? [
      preferences.getString(historyKey) ?? '',
      ...migrations.filter(isDone).map(({ flag }) => flag),
    ];
    if (text !== '') {
      const undone = migrations.filter(({ flag }) => !done.includes(flag));
      const powers = Object.assign({}, ...undone.map((migration) => migration.powers));
      writes.push(
        preferences.setStringList(beforeKey, [text, ...done]),
        preferences.setString(historyKey, rescaled(text, powers)),
      );
    }
    writes.push(...left.map(({ flag }) => preferences.setBool(flag, true)));
  }
  if (preferences.containsKey(beforeKey)) {
    writes.push(preferences.remove(beforeKey));
  }
  Promise.all(writes).catch((error) => {
    // The next write of any preference stores them too.
    AppLogger.w(`Swaps: a rescaled history could not be stored yet (${errorType(error)}).`);
  });
}

/** What can't be read stays as it is. */
function rescaled(text: string, powers: Readonly<Record<string, number>>): string {
  const entries = parseJsonOrNull(text);
  if (!Array.isArray(entries)) {
    return text;
  }
  const divided = (key: unknown, amount: unknown) => {
    const power = typeof key === 'string' ? powers[key.toUpperCase()] : undefined;
    return power !== undefined && typeof amount === 'string' && /^-?\d+$/.test(amount)
      ? `${BigInt(amount) / 10n ** BigInt(power)}`
      : amount;
  };
  return writeJson(
    entries.map((entry) =>
      isJsonObject(entry)
        ? {
            ...entry,
            amountFrom: divided(entry.fromKey, entry.amountFrom),
            amountTo: divided(entry.toKey, entry.amountTo),
          }
        : entry,
    ),
  );
}
