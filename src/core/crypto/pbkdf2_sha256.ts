/*
 * Fixes the hash to SHA-256; the rest of the input goes to `pbkdf2` unchanged.
 */
import { type Pbkdf2Input, pbkdf2 } from './pbkdf2';

export const pbkdf2Sha256 = (input: Pbkdf2Input): Promise<Uint8Array> => pbkdf2('SHA-256', input);
