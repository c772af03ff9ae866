import { type CSSProperties, useMemo } from 'react';
import styles from './address.module.css';
import { type AddressParts, splitAddress, wholeBody } from './address_parts';
import { fitFullAddress } from './fit_full_address';
import { TextSample } from './text_sample';
import { type TextRoom, useTextRoom } from './use_text_room';

interface FullAddressProps {
  readonly address: string;
  /** Colour and weight of both ends. Without either, all characters look alike. */
  readonly accentColor?: string;
  readonly accentWeight?: number;
  /** How many characters of each end are accented. */
  readonly accentChars?: number;
  readonly smallestSize?: number;
  /** Lets the text grow up to this size to fill its width. */
  readonly growTo?: number;
  readonly selectable?: boolean;
  /** The style of the text, apart from its typeface; `justify-items` says where it lies. */
  readonly className?: string;
  readonly viewKey?: string;
}

/** Every character of an address: smaller where that brings it on one line, else in lines of equal length. */
export function FullAddress({
  address,
  accentColor,
  accentWeight,
  accentChars = 6,
  smallestSize = 11,
  growTo,
  selectable = false,
  className = '',
  viewKey,
}: FullAddressProps) {
  const { area, sample, room } = useTextRoom();
  const fitting = useMemo(
    () => (room && address ? fittingStyle(address, room, smallestSize, growTo) : undefined),
    [address, room, smallestSize, growTo],
  );
  const isAccented = accentColor !== undefined || accentWeight !== undefined;
  const accent = { color: accentColor, fontWeight: accentWeight };
  const { prefix, head, middle, tail } = accentedParts(address, isAccented ? accentChars : 0);
  return (
    <span ref={area} className={`${styles.area} ${className}`} data-key={viewKey}>
      <span className={styles.full} style={fitting} data-selectable={selectable}>
        {prefix}
        <span style={accent}>{head}</span>
        {middle}
        <span style={accent}>{tail}</span>
      </span>
      <TextSample ref={sample} plain={address} isMonospaced />
    </span>
  );
}

/** A short body is accented whole. */
function accentedParts(address: string, accentChars: number): AddressParts {
  const [prefix, body] = splitAddress(address);
  return body.length <= 2 * accentChars
    ? { prefix, head: body, middle: '', tail: '' }
    : { ...wholeBody(body, accentChars), prefix };
}

function fittingStyle(
  address: string,
  { width, ruler }: TextRoom,
  smallestSize: number,
  growTo?: number,
): CSSProperties {
  const { length } = address;
  const { fontSize, perLine } = fitFullAddress(
    {
      length,
      lineWidth: ruler.widthOf(address),
      letterSpacing: ruler.letterSpacing,
      fontSize: ruler.fontSize,
      smallestSize: smallestSize * ruler.textScale,
      growTo: growTo && growTo * ruler.textScale,
    },
    width,
  );
  if (perLine === length) {
    return { fontSize, whiteSpace: 'nowrap' };
  }
  return { fontSize, width: (ruler.widthOf(address, { fontSize }) / length) * perLine + 1 };
}
