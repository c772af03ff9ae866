/** Lengths are in pixels, the person's text size included. */
interface AddressText {
  /** Number of characters. */
  readonly length: number;
  /** Of the whole address on one line at `fontSize`. */
  readonly lineWidth: number;
  readonly letterSpacing: number;
  readonly fontSize: number;
  readonly smallestSize: number;
  /** Up to this size the text grows to fill its width. */
  readonly growTo?: number;
}

export interface FullAddressFit {
  readonly fontSize: number;
  /** Characters on each line but the last. */
  readonly perLine: number;
}

/** On one line in a smaller size if that can still be read, else in lines of equal length. */
export function fitFullAddress(text: AddressText, width: number): FullAddressFit {
  const fit = shrink(text, width - 1);
  return text.growTo === undefined ? fit : grow(text, fit, text.growTo, width);
}

function shrink(text: AddressText, room: number): FullAddressFit {
  const { length, lineWidth, fontSize, smallestSize } = text;
  if (lineWidth <= room) {
    return { fontSize, perLine: length };
  }
  const lineSize = sizeFor(length, text, room);
  if (lineSize >= Math.min(smallestSize, fontSize)) {
    return { fontSize: lineSize, perLine: length };
  }
  const fitting = Math.max(1, Math.floor((room * length) / lineWidth));
  // At the latest it ends with one character on each line.
  for (let lines = Math.ceil(length / fitting); ; lines += 1) {
    const perLine = Math.ceil(length / lines);
    if (isLastLineLongEnough(length, perLine)) {
      return { fontSize, perLine };
    }
  }
}

function grow(text: AddressText, fit: FullAddressFit, growTo: number, width: number): FullAddressFit {
  const { length, lineWidth, fontSize } = text;
  if (fit.perLine === length) {
    return { ...fit, fontSize: Math.max(fit.fontSize, Math.min(growTo, sizeFor(length, text, width - 2))) };
  }
  let perLine = Math.max(fit.perLine, Math.floor(((width - 1) * length) / lineWidth));
  while (!isLastLineLongEnough(length, perLine)) {
    perLine -= 1;
  }
  const size = sizeFor(perLine, text, width - 2);
  return { fontSize: Math.min(Math.max(size, fontSize), Math.max(growTo, fontSize)), perLine };
}

/** The size in which so many characters are as wide as the room. Letter spacing doesn't grow with the size. */
function sizeFor(characters: number, text: AddressText, room: number): number {
  const glyphWidth = text.lineWidth / text.length - text.letterSpacing;
  return (text.fontSize * (room / characters - text.letterSpacing)) / glyphWidth;
}

function isLastLineLongEnough(length: number, perLine: number): boolean {
  const last = length - perLine * (Math.ceil(length / perLine) - 1);
  return last >= perLine / 2;
}
