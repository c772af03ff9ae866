import {
  correctedStart,
  estimateRestoreHeight,
  type HeightTable,
  type ScanStart,
  startWithoutTip,
} from './estimate_restore_height';

export const moneroGenesisDate = new Date('2014-04-18');

const heights: HeightTable = {
  anchors: [
    ['2014-04-18', 0],
    ['2016-03-23', 1_009_827],
    ['2016-09-21', 1_141_317],
    ['2017-04-15', 1_288_616],
    ['2018-04-06', 1_546_000],
    ['2018-10-18', 1_685_555],
    ['2019-11-30', 1_978_433],
    ['2020-10-17', 2_210_000],
    ['2022-08-13', 2_688_888],
    ['2026-06-21', 3_700_944],
    ['2026-08-07', 3_735_223],
  ],
  blocksPerDay: 720,
  marginDays: 4,
  round: Math.round,
};

export function estimateMoneroRestoreHeight(createdAt: Date): number {
  return estimateRestoreHeight(createdAt, heights);
}

export const correctedMoneroStart = (start: ScanStart) => correctedStart(start, heights);
export const newMoneroWalletScanStart = (now: Date) => startWithoutTip(now, heights);
