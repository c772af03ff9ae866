/*
 * Applies the changes of each stored case to the text of one generation and compares the verdict
 * of `GenerationOpener` with the expected one. A case that can still be opened is compared by the
 * content of its sections.
 */
import { expect, test } from 'vitest';
import { AccountKeyset } from './account_keyset';
import { BackupCrypto } from './backup_crypto';
import { GenerationOpener } from './generation_opener';
import { canonicalJson } from './json/canonical_json';
import { parseBackupJson } from './json/parse_backup_json';
import damaged from './testing/damaged_generations.json';
import { replaced } from './testing/replaced';
import { utf8Bytes } from './utf8_bytes';

const keysets = [AccountKeyset.fromStorageJson(parseBackupJson(damaged.keyset))];

interface Case {
  readonly what: string;
  readonly changes: string[][];
  /**
   * The cases say 'ok' where the opener says 'verified'.
   */
  readonly verdict: string;
  /**
   * When it is absent, the verdict alone is compared.
   */
  readonly detail?: string;
  readonly opened?: Readonly<Record<string, string>>;
}

test.each<Case>(damaged.cases)('$what: $verdict', async ({ changes, detail, opened, verdict }) => {
  const bytes = utf8Bytes(replaced(damaged.text, changes));
  // Is taken after the changes, so that the comparison with the listing passes and the change
  // itself is judged.
  const digest = BackupCrypto.sha256Hex(bytes);
  const outcome = await GenerationOpener.open({ bytes, id: 'gen_test', digest }, keysets);
  if (outcome.verdict === 'verified') {
    const sections = [...outcome.payload.sections].map(([name, set]) => [name, canonicalJson(set.toJson())]);
    expect({ verdict, opened: Object.fromEntries(sections) }).toEqual({ verdict: 'ok', opened });
  } else {
    expect(outcome).toMatchObject(detail === undefined ? { verdict } : { verdict, detail });
  }
});

test('bytes that differ from their listing are not looked at', async () => {
  // The text is unchanged, so the digest alone causes the verdict. The header is null because the
  // bytes are refused before they are decoded.
  const stored = { bytes: utf8Bytes(damaged.text), id: 'gen_test', digest: '00' };
  expect(await GenerationOpener.open(stored, keysets)).toEqual({
    verdict: 'corrupt',
    detail: 'digest differs from listing',
    header: null,
  });
});
