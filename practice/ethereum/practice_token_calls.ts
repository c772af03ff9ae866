import practiceToken from './practice_token.json';

// Calls of the practice token, as call data. Addresses come as "0x" and 40 digits.

export const practiceTokenCode = practiceToken.deployedBytecode;

export function describeCall(name: string, symbol: string, decimals: number): string {
  const first = text(name);
  const texts = 3 * 32;
  const words = [word(texts), word(texts + first.length / 2), word(decimals)];
  return callOf('describe(string,string,uint8)', ...words, first, text(symbol));
}

/** With an empty reason it takes payments again. */
export function refuseCall(reason: string): string {
  return callOf('refuse(string)', word(32), text(reason));
}

export function mintCall(to: string, amount: bigint): string {
  return callOf('mint(address,uint256)', word(BigInt(to)), word(amount));
}

export function forwardCall(to: string): string {
  return callOf('forward(address)', word(BigInt(to)));
}

function callOf(name: keyof typeof practiceToken.selectors, ...words: readonly string[]): string {
  return `0x${practiceToken.selectors[name]}${words.join('')}`;
}

function word(value: bigint | number): string {
  return value.toString(16).padStart(64, '0');
}

/** Its length, then its bytes in whole words. */
function text(value: string): string {
  const bytes = Buffer.from(value);
  return word(bytes.length) + bytes.toString('hex').padEnd(Math.ceil(bytes.length / 32) * 64, '0');
}
