/*
 * Draws the components for figures in the states that strain their layout, as one page of the
 * gallery. `gallery.tsx` finds it by the end of its file name, takes the default export and draws
 * that on every phone; the coin it passes goes unused, so the phones differ only in accent. One
 * list of amounts feeds three samples, which shows the same values shrinking, cut at a fixed size,
 * and beside a label.
 */
import { CoinType } from '#/core/coins/coin_type';
import { Sample, Samples } from '../gallery/samples';
import { AmountText } from './amount_text';
import { FigureWithApprox } from './figure_with_approx';
import { TransferStatusChip } from './transfer_status_chip';

/**
 * Passed whole as the asset: like the bare `{ decimals: 9 }` further down, it serves as a `Unit`.
 */
const { zano } = CoinType;
/**
 * Zero, a plain amount, a negative one and one of 30 digits, far beyond what a number holds
 * exactly. They must differ from each other, because their text is also the key.
 */
const amounts = [
  0n,
  12_345_000_000_000n,
  -1_234_567_891_200_000_000n,
  123_456_789_123_456_789_123_456_789_000n,
];
/**
 * `as const` keeps each row a pair, so that `figure` is known to be a string and only `approx` may
 * be null.
 */
const fees = [
  ['0.01 ZANO', null],
  ['0.01 ZANO', '≈ $0.08'],
  ['0.000012345678 BTC', '≈ $1,234,567.89'],
] as const;

/**
 * The export has to be the default one, the only one that the gallery loads.
 */
export default function Figures() {
  // In the rows with a label, `minWidth: 0` lets the flex item become narrower than its text;
  // otherwise a long amount could widen the row instead of shrinking. The four chips reach each
  // outcome of the status: 0 of 10, 3 of 10, 12 of 10, and 0 of 0, where nothing has to be waited
  // for.
  return (
    <Samples>
      <Sample title="Amounts that shrink">
        <div style={{ textAlign: 'center' }}>
          {amounts.map((amount) => (
            <AmountText
              key={`${amount}`}
              amount={amount}
              asset={zano}
              suffix=" ZANO"
              autoShrink
              className="display-large"
            />
          ))}
        </div>
      </Sample>
      <Sample title="As wide as its text">
        <div style={{ display: 'flex' }}>
          <AmountText
            amount={12_345_000_000n}
            asset={{ decimals: 9 }}
            suffix=" jitoSOL"
            autoShrink
            className="headline-large"
          />
        </div>
      </Sample>
      <Sample title="Amounts of one size">
        {amounts.map((amount) => (
          <AmountText
            key={`${amount}`}
            amount={amount}
            asset={zano}
            prefix="≈ "
            suffix=" ZANO"
            className="headline-medium"
          />
        ))}
      </Sample>
      <Sample title="Beside a label">
        {amounts.map((amount) => (
          <div key={`${amount}`} style={{ display: 'flex', gap: 12, alignItems: 'baseline' }}>
            <span style={{ flex: 'none' }}>Received</span>
            <div style={{ flex: 1, minWidth: 0, textAlign: 'end' }}>
              <AmountText amount={amount} asset={zano} suffix=" ZANO" autoShrink className="title-large" />
            </div>
          </div>
        ))}
      </Sample>
      <Sample title="A fee and its value">
        {fees.map(([figure, approx]) => (
          <div
            key={figure + approx}
            className="label-large"
            style={{ display: 'flex', gap: 12, padding: '6px 0' }}
          >
            <span className="body-medium">Network fee</span>
            <div style={{ flex: 1, minWidth: 0, textAlign: 'end' }}>
              <FigureWithApprox figure={figure} approx={approx} />
            </div>
          </div>
        ))}
      </Sample>
      <Sample title="Transfer status">
        <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8 }}>
          <TransferStatusChip confirmations={0} required={10} />
          <TransferStatusChip confirmations={3} required={10} />
          <TransferStatusChip confirmations={12} required={10} />
          <TransferStatusChip confirmations={0} required={0} />
        </div>
      </Sample>
    </Samples>
  );
}
