import { FormatException } from '#/toolkit/format_exception';
import { groupThousands } from './group_thousands';

/** What an amount counts: an `Asset`, or a `CoinType` for its native coin. */
export interface Unit {
  readonly decimals: number;
}

export interface AmountFormatOptions {
  readonly displayDecimals?: number;
  /** Commas between the thousands. */
  readonly group?: boolean;
}

/** The way between amounts in atomic units and what people read and type. Digits are cut off, never rounded. */
export const AmountFormatter = {
  /**
   * A fraction that would show as zeros only shows its first three significant digits instead.
   *
   *     AmountFormatter.format(1_234_567_890_000n, CoinType.zano); // "1.2345"
   *     AmountFormatter.format(1_500n, CoinType.zano); // "0.0000000015"
   */
  format(amount: bigint, { decimals }: Unit, options: AmountFormatOptions = {}): string {
    const { displayDecimals = defaultDisplayDecimals(decimals), group = false } = options;
    const sign = amount < 0n ? '-' : '';
    const digits = `${amount}`.replace('-', '').padStart(decimals + 1, '0');
    const whole = digits.slice(0, digits.length - decimals);
    const fraction = digits.slice(digits.length - decimals);

    const firstSignificant = fraction.search(/[1-9]/);
    const showsZerosOnly = displayDecimals > 0 && whole === '0' && firstSignificant >= displayDecimals;
    const width = showsZerosOnly ? firstSignificant + 3 : displayDecimals;
    const shown = fraction.slice(0, width).replace(/0+$/, '');
    return sign + (group ? groupThousands(whole) : whole) + (shown && `.${shown}`);
  },

  /** Throws a `FormatException` for anything but a decimal number that the asset can hold exactly. */
  parse(text: string, { decimals }: Unit): bigint {
    const trimmed = text.trim();
    if (trimmed === '') {
      throw new FormatException('Amount is empty');
    }
    const unsigned = trimmed.replace(/^[-+]/, '');
    if (/^,*$/.test(unsigned)) {
      throw new FormatException('Amount has no digits');
    }
    const [grouped = '', fraction = '', ...rest] = unsigned.split('.');
    if (rest.length > 0) {
      throw new FormatException(`Invalid amount "${text}": multiple decimal points`);
    }
    // Any other comma is a decimal point: dropping it would make 5 of "0,05".
    const whole = /^[1-9]\d{0,2}(,\d{3})+$/.test(grouped) ? grouped.replaceAll(',', '') : grouped;
    if (!/^\d*$/.test(whole + fraction)) {
      throw new FormatException(`Invalid amount "${text}": non-numeric characters`);
    }
    if (fraction.length > decimals) {
      throw new FormatException(
        `Invalid amount "${text}": more than ${decimals} decimal places would lose precision`,
      );
    }
    const value = BigInt(whole + fraction.padEnd(decimals, '0'));
    return trimmed.startsWith('-') ? -value : value;
  },

  /** The sum, with as many decimals as any of the amounts shows by itself. */
  formatTotal(amounts: readonly bigint[], unit: Unit): string {
    const widths = amounts.map((amount) => AmountFormatter.format(amount, unit).split('.')[1]?.length ?? 0);
    const total = amounts.reduce((sum, amount) => sum + amount, 0n);
    const displayDecimals = Math.max(defaultDisplayDecimals(unit.decimals), ...widths);
    return AmountFormatter.format(total, unit, { displayDecimals, group: true });
  },

  /** Whole units, for dollar values only. */
  toDouble(amount: bigint, { decimals }: Unit): number {
    return Number(amount) / Number(10n ** BigInt(decimals));
  },
};

function defaultDisplayDecimals(decimals: number): number {
  return decimals > 8 ? 4 : decimals;
}
