/*
 * Checks that a restore of 2,000 records doesn't save the stored list once per record. For each
 * kind of record it writes them all, then deletes them all, and counts the calls that reach the
 * preferences.
 */
import { expect, test, vi } from 'vitest';
import type { JsonObject } from '../../utils/json_object';
import { TestPhone } from './testing/test_phone';

const count = 2_000;

const kinds: Readonly<Record<string, (index: number) => readonly [id: string, data: JsonObject]>> = {
  user_tokens(index) {
    // Filled up with ones to 40 digits: index 0 gives 35 ones and 10000, so the contracts differ
    // but have one length.
    const contract = `0x${`${10_000 + index}`.padStart(40, '1')}`;
    const token = { chain: 'ethereum', network: 'mainnet', ticker: 'T', name: '', decimals: 6, contract };
    return [`ethereum:${contract}`, token];
  },
  asset_visibility: (index) => [`ethereum:${index}`, { state: index % 2 ? 'enabled' : 'disabled' }],
};

test.each(Object.entries(kinds))(
  'thousands of %s come and go with one write each',
  async (section, recordOf) => {
    const phone = await TestPhone.start('phone');
    const { preferences } = phone.device;
    const writes = [vi.spyOn(preferences, 'setString'), vi.spyOn(preferences, 'setStringList')];
    const arriving = Object.fromEntries(Array.from({ length: count }, (_, index) => recordOf(index)));
    const deleted = Object.fromEntries(Object.keys(arriving).map((id) => [id, null]));
    for (const records of [arriving, deleted]) {
      for (const write of writes) {
        // Writes from start-up and from the pass before must not count.
        write.mockClear();
      }
      const report = await phone.apply(section, records);
      expect(report.applied + report.deleted).toBe(count);
      // Of what is shown and of what is hidden there is a list each.
      const calls = writes.map((write) => write.mock.calls.length);
      // Two calls at most per method, however many records.
      expect(Math.max(...calls)).toBeLessThanOrEqual(2);
    }
  },
);
