const usualDecimals = 4;
const mostDecimals = 12;

/** How a swap's figures are written. */
export const SwapSummaryCard = {
  /** 0.015 → "1.5%" */
  formatFeeShare: (share: number): string => `${(share * 100).toFixed(1).replace(/\.0$/, '')}%`,

  /** With four decimals; a rate that would show as zero has its first three digits. */
  formatRate(rate: number): string {
    const usual = rate.toFixed(usualDecimals);
    const fraction = Math.abs(rate).toFixed(mostDecimals).split('.')[1] ?? '';
    const first = fraction.search(/[1-9]/);
    const isHidden = rate !== 0 && Number(usual) === 0 && first >= 0;
    const text = isHidden ? `${rate < 0 ? '-' : ''}0.${fraction.slice(0, first + 3)}` : usual;
    return text.includes('.') ? text.replace(/\.?0+$/, '') : text;
  },
} as const;
