const msPerDay = 86_400_000;

/** A device's clock can be ahead by as much, and its new wallets miss nothing. */
export const clockMarginMs = 7 * msPerDay;

/** A day, at 0:00 UTC, and the height that the chain had then. */
type Anchor = readonly [date: string, height: number];

export interface HeightTable {
  /** In order. Nobody's wallet is older than the first. */
  readonly anchors: readonly [Anchor, ...Anchor[]];
  /** After the last anchor. */
  readonly blocksPerDay: number;
  /** How much earlier a scan starts: a payment that it misses looks like lost money. */
  readonly marginDays: number;
  readonly round: (blocks: number) => number;
}

/** Where a wallet is to begin, and what its server says. */
export interface ScanStart {
  readonly start: number;
  readonly tip: number;
  /** Whether the tip is beyond doubt. Servers can be far behind. */
  readonly isSure: boolean;
  /** From a phrase, and not opened again since. */
  readonly isRestored: boolean;
}

/** No wallet was made with this app before that day. */
const appBegan = new Date('2026-06-20');

/** The height from which a wallet made at this time has to be scanned. */
export function estimateRestoreHeight(createdAt: Date, table: HeightTable): number {
  const { anchors, blocksPerDay, marginDays } = table;
  const [, lowest] = anchors[0];
  return Math.max(heightAt(createdAt.getTime(), table) - marginDays * blocksPerDay, lowest);
}

/** Where a wallet begins to scan that is made now, when no server tells. */
export function startWithoutTip(now: Date, table: HeightTable): number {
  return estimateRestoreHeight(new Date(now.getTime() - clockMarginMs), table);
}

/**
 * A start that came from a clock or from a person can lie ahead of the chain, and the wallet would miss what it is paid
 * until then. Gives where to begin instead: early enough for all that this app has made, or for any wallet if its phrase
 * was typed in. Null: it can be right.
 */
export function correctedStart(
  { start, tip, isRestored, isSure }: ScanStart,
  table: HeightTable,
): number | null {
  const ofFirstWallets = estimateRestoreHeight(appBegan, table);
  if (tip <= ofFirstWallets || start <= tip + table.blocksPerDay / (isSure ? 24 : 1)) {
    return null;
  }
  const [[, lowest]] = table.anchors;
  return isRestored ? lowest : ofFirstWallets;
}

function heightAt(time: number, { anchors, blocksPerDay, round }: HeightTable): number {
  const [first, ...later] = anchors;
  let [start, height] = [Date.parse(first[0]), first[1]];
  if (time <= start) {
    return height;
  }
  for (const [date, nextHeight] of later) {
    const end = Date.parse(date);
    if (time <= end) {
      return height + round(((nextHeight - height) * (time - start)) / (end - start));
    }
    [start, height] = [end, nextHeight];
  }
  return height + round(((time - start) / msPerDay) * blocksPerDay);
}
