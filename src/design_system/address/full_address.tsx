import { type CSSProperties, useMemo } from 'react';
import styles from './address.module.css';
import { type AddressParts, splitAddress, wholeBody, widthOfParts } from './address_parts';
import { fitFullAddress } from './fit_full_address';
import { TextSample } from './text_sample';
import { type TextRoom, useTextRoom } from './use_text_room';

interface FittingOptions {
  readonly accentWeight?: number;
  readonly smallestSize: number;
  /** Lets the text grow up to this size to fill its width. */
  readonly growTo?: number;
}

interface FullAddressProps extends Partial<FittingOptions> {
  readonly address: string;
  /** Colour and weight of both ends. Without either, all characters look alike. */
  readonly accentColor?: string;
  /** How many characters of each end are accented. */
  readonly accentChars?: number;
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
  const isAccented = accentColor !== undefined || accentWeight !== undefined;
  const accent = { color: accentColor, fontWeight: accentWeight };
  const shownAccentChars = isAccented ? accentChars : 0;
  const parts = useMemo(() => accentedParts(address, shownAccentChars), [address, shownAccentChars]);
  const fitting = useMemo(
    () => room && address && fittingStyle(parts, room, { accentWeight, smallestSize, growTo }),
    [address, parts, room, accentWeight, smallestSize, growTo],
  );
  return (
    <span ref={area} className={`${styles.area} ${className}`} data-key={viewKey}>
      <span className={styles.full} style={fitting || undefined} data-selectable={selectable}>
        {parts.prefix}
        <span style={accent}>{parts.head}</span>
        {parts.middle}
        <span style={accent}>{parts.tail}</span>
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
  parts: AddressParts,
  { width, ruler }: TextRoom,
  { accentWeight, smallestSize, growTo }: FittingOptions,
): CSSProperties {
  const length = Object.values(parts).join('').length;
  const { fontSize, perLine } = fitFullAddress(
    {
      length,
      lineWidth: widthOfParts(ruler, parts, accentWeight),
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
  const characterWidth = widthOfParts(ruler, parts, accentWeight, fontSize) / length;
  return { fontSize, width: characterWidth * perLine + 1 };
}
