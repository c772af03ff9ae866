import { type AddressParts, bodyEnds, splitAddress, wholeBody } from './address_parts';

/** Each end keeps so many characters, however little room there is. */
const fewestKept = 4;

/** What a line shows of the address: all of it, else all but its prefix, else as much of both ends as `fits`. */
export function fitAddressLine(
  address: string,
  emphasisChars: number,
  fits: (parts: AddressParts) => boolean,
): AddressParts {
  const [prefix, body] = splitAddress(address);
  const bodyOnly = wholeBody(body, emphasisChars);
  const whole = { ...bodyOnly, prefix };
  if (body.length <= 2 * fewestKept || fits(whole)) {
    return whole;
  }
  if (prefix !== '' && fits(bodyOnly)) {
    return bodyOnly;
  }
  let kept = fewestKept;
  let most = Math.floor((body.length - 1) / 2);
  while (kept < most) {
    const middle = Math.ceil((kept + most) / 2);
    if (fits(bodyEnds(body, middle, emphasisChars))) {
      kept = middle;
    } else {
      most = middle - 1;
    }
  }
  return bodyEnds(body, kept, emphasisChars);
}
