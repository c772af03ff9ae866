import { create } from 'qrcode';
import { useMemo } from 'react';
import { AddressMessages } from '#/l10n/address_messages';
import styles from './qr_code.module.css';

const quietMargin = 10;
/** What the largest code of level H holds. */
const mostBytesOfLevelH = 1273;

/** A code drawn in a square of this side, its quiet margin included. It fills the element that it lies in. */
export function QrCode({ data, side }: { data: string; side: number }) {
  const { modules, path } = useMemo(() => drawCode(data), [data]);
  const scale = (side - 2 * quietMargin) / modules;
  return (
    <svg
      className={styles.code}
      viewBox={`0 0 ${side} ${side}`}
      role="img"
      aria-label={AddressMessages.qrCode}
    >
      <path d={path} fill="#00030c" transform={`translate(${quietMargin} ${quietMargin}) scale(${scale})`} />
    </svg>
  );
}

/** One path for all dark modules: as shapes of their own they would let fine white lines through. */
function drawCode(data: string): { modules: number; path: string } {
  // A logo covers some of the code, so it has much to correct; only a very long text leaves no room for that.
  const isLong = new TextEncoder().encode(data).length > mostBytesOfLevelH;
  const { modules } = create(data, { errorCorrectionLevel: isLong ? 'L' : 'H' });
  let path = '';
  for (let row = 0; row < modules.size; row += 1) {
    for (let column = 0; column < modules.size; column += 1) {
      const start = column;
      while (column < modules.size && modules.get(row, column)) {
        column += 1;
      }
      if (column > start) {
        path += `M${start} ${row}h${column - start}v1H${start}z`;
      }
    }
  }
  return { modules: modules.size, path };
}
