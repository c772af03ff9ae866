import { afterAll, vi } from 'vitest';

// Code that is loaded when it is first used may still be on its way, and would arrive where no test is any more.
afterAll(() => vi.dynamicImportSettled());
