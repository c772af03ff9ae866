import { act, configure, fireEvent, screen } from '@testing-library/react';

configure({ testIdAttribute: 'data-key' });

/** Taps what has this key, and lets the page answer. */
export const tap = (key: string) => act(async () => void fireEvent.click(screen.getByTestId(key)));
