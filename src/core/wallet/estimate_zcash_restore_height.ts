import {
  correctedStart,
  estimateRestoreHeight,
  type HeightTable,
  type ScanStart,
  startWithoutTip,
} from './estimate_restore_height';

/** When the shielded pool opened that the oldest wallets of this app use. */
export const zcashEarliestCreationDate = new Date('2018-10-28');

/** The network's last upgrade. A server whose chain ends below it is of no use. */
export const zcashTipFloor = 3_543_405;

const heights: HeightTable = {
  anchors: [
    ['2018-10-28', 419_200],
    ['2019-12-11', 653_600],
    ['2020-07-16', 903_000],
    ['2020-11-18', 1_046_400],
    ['2022-05-31', 1_687_104],
    ['2024-11-23', 2_726_400],
    ['2025-11-24', 3_146_400],
    ['2026-07-28', 3_428_143],
  ],
  blocksPerDay: 1152,
  marginDays: 3,
  round: Math.floor,
};

export function estimateZcashRestoreHeight(createdAt: Date): number {
  return estimateRestoreHeight(createdAt, heights);
}

/** The highest block that the chain can be expected to have: since its last upgrade they come three times as often. */
export function latestZcashHeight(now: Date): number {
  const height = estimateZcashRestoreHeight(now);
  return height + 2 * Math.max(height - zcashTipFloor, 0);
}

export const correctedZcashStart = (start: ScanStart) => correctedStart(start, heights);
export const zcashStartWithoutTip = (now: Date) => startWithoutTip(now, heights);
