/*
 * Checks how sign-in messages are read, against shared vectors and against texts put together
 * here. The vectors compare the parsed fields and the match of the domain. The other texts vary
 * what stands around one opening and one block of fields, and tell ordinary sign-ins from those
 * that hide something.
 */
import { expect, test } from 'vitest';
import vectors from '../testing/web_app_ethereum.json';
import { isOrdinarySignIn, parseSiweMessage, siweDomainMatches } from './parse_siwe_message';

test.each(vectors.messages)('reads a sign-in $what', ({ message, mismatch, signIn }) => {
  const fields = parseSiweMessage(message);
  expect(fields).toEqual(signIn);
  // For a message that is no sign-in, `fields` is null and so is the whole expression, hence the
  // null for a vector without `mismatch`. One that parses gives true or false.
  expect(fields && !siweDomainMatches(fields, vectors.host)).toBe(mismatch ?? null);
});

const opening =
  'shop.example wants you to sign in with your Ethereum account:\n0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
/**
 * Ends in the list of resources without a line break, so a case can append one more resource to
 * it.
 */
const fields = `URI: https://shop.example/login
Version: 1
Chain ID: 1
Nonce: 32891756
Issued At: 2026-01-01T00:00:00.000Z
Expiration Time: 2026-01-02T00:00:00.000Z
Request ID: 7
Resources:
- ipfs://bafybeiemxf5abjwjbikoz4mc3a3dla6ual3jsgpdr4cjr3oz3evfyavhwq/
- https://shop.example/terms`;

test.each([
  ['a statement', `${opening}\n\nI accept the terms of the shop.\n\n${fields}`, true],
  ['no statement', `${opening}\n\n${fields}\n`, true],
  ['two blank lines', `${opening}\n\n\n${fields}`, true],
  ['the line ends of another system', `https://${opening}\n\n${fields}`.replaceAll('\n', '\r\n'), true],
  ['a statement with a colon', `${opening}\n\nI accept the terms: https://a.example/tos\n\n${fields}`, true],
  ['a text in place of the blank line', `${opening}\nI owe you a house.\n\n${fields}`, false],
  ['a second statement', `${opening}\n\nWelcome!\nI owe you a house.\n\n${fields}`, false],
  ['a text after the fields', `${opening}\n\n${fields}\n\nI owe you a house.`, false],
  ['a text in a field', `${opening}\n\n${fields}\nNonce: 1\rI owe you a house.`, false],
  ['powers for others', `${opening}\n\n${fields}\n- urn:recap:eyJhdHQiOnt9fQ`, false],
  ["all of somebody's data", `${opening}\n\n${fields}\n- ceramic://*`, false],
  ['a text before the site', `I owe you a house://${opening}\n\n${fields}`, false],
])('knows whether a sign-in hides something: %s', (_, message, isOrdinary) => {
  // Parsing succeeds even for the texts that hide something, so the false below comes from the
  // check of the lines or the site, not from an unreadable message.
  expect(parseSiweMessage(message)).toMatchObject({ domain: 'shop.example' });
  expect(isOrdinarySignIn(message)).toBe(isOrdinary);
});
