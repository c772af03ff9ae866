// @vitest-environment happy-dom
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, test } from 'vitest';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { sampleSpendings } from '../../../testing/sample_spendings';
import { SpendingRows } from './spending_rows';

afterEach(cleanup);

test.each(['transfer', 'transfer to several', 'swap proposal', 'burn'])(
  'whoever gets something by a %s is named in full: others can make an address that looks the same',
  (kind) => {
    // A kind without a sample gives undefined, so nothing is rendered and the check below fails
    // instead of passing unseen.
    const spending = sampleSpendings[kind];
    const { container } = render(spending && <SpendingRows spending={spending} />);
    const values = [...container.querySelectorAll('dd')].map(({ textContent }) => textContent);
    // `toContain` on an array wants one entry equal to the whole address, so a shortened one
    // fails.
    expect(values).toContain(sampleAddresses.zano);
  },
);
