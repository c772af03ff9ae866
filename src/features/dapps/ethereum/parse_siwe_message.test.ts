import { expect, test } from 'vitest';
import vectors from '../testing/web_app_ethereum.json';
import { parseSiweMessage, siweDomainMatches } from './parse_siwe_message';

test.each(vectors.messages)('reads a sign-in $what', ({ message, mismatch, signIn }) => {
  const fields = parseSiweMessage(message);
  expect(fields).toEqual(signIn);
  expect(fields && !siweDomainMatches(fields, vectors.host)).toBe(mismatch ?? null);
});
