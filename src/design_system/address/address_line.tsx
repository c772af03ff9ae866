import { useMemo } from 'react';
import styles from './address.module.css';
import { type AddressParts, bodyEnds, splitAddress, wholeBody, widthOfParts } from './address_parts';
import { fitAddressLine } from './fit_address_line';
import { TextRuler } from './text_ruler';
import { TextSample } from './text_sample';
import { useTextRoom } from './use_text_room';

interface AddressText {
  readonly address: string;
  /** How many characters at each end are emphasised. */
  readonly emphasisChars: number;
}

interface AddressLineProps extends AddressText {
  readonly emphasisColor?: string;
  /** The style of the text. */
  readonly className?: string;
  readonly viewKey?: string;
}

/** An address on one line. Where that is too short, both ends stay and the middle becomes "…". */
export function AddressLine({
  address,
  emphasisChars,
  emphasisColor = '#fff',
  className = '',
  viewKey,
}: AddressLineProps) {
  const { area, sample, room } = useTextRoom();
  const whole = wholeAddress({ address, emphasisChars });
  const { prefix, head, middle, tail } = useMemo(
    () => fitAddressLine(address, emphasisChars, (parts) => !room || fits(parts, room.ruler, room.width)),
    [address, emphasisChars, room],
  );
  return (
    <span
      ref={area}
      className={`${styles.area} ${className}`}
      style={{ '--emphasis': emphasisColor }}
      data-key={viewKey}
    >
      <span className={styles.line} data-elided={middle.includes('…')}>
        {prefix}
        <span className={styles.emphasis}>{head}</span>
        {middle}
        <span className={styles.emphasis}>{tail}</span>
      </span>
      <TextSample ref={sample} plain={whole.prefix + whole.middle} emphasised={whole.head + whole.tail} />
    </span>
  );
}

/** Whether a line of this width shows the whole address. `element` has the line's text style. */
AddressLine.showsWhole = (element: Element, text: AddressText, width: number): boolean =>
  fits(wholeAddress(text), new TextRuler(element), width);

/** Whether `kept` characters of each end, with "…" between them, fit into a line of this width. */
AddressLine.keepsEnds = (
  element: Element,
  { address, emphasisChars }: AddressText,
  kept: number,
  width: number,
): boolean => {
  const [, body] = splitAddress(address);
  return fits(bodyEnds(body, kept, emphasisChars), new TextRuler(element), width);
};

function wholeAddress({ address, emphasisChars }: AddressText): AddressParts {
  const [prefix, body] = splitAddress(address);
  return { ...wholeBody(body, emphasisChars), prefix };
}

function fits(parts: AddressParts, ruler: TextRuler, width: number): boolean {
  return widthOfParts(ruler, parts, 700) <= width - 1;
}
