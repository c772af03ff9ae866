/*
 * Lays out sheets as still samples on a panel, without opening them.
 */
import type { ReactNode } from 'react';
import { Sample, Samples } from './samples';

/** Sheets for the gallery, by what they show. */
export function SheetSamples({ sheets }: { sheets: Readonly<Record<string, ReactNode>> }) {
  // The keys of the record are both title and React key, so no two sheets can share a title.
  return (
    <Samples>
      {Object.entries(sheets).map(([title, sheet]) => (
        <Sample key={title} title={title}>
          <div style={panel}>{sheet}</div>
        </Sample>
      ))}
    </Samples>
  );
}

const panel = {
  margin: '0 -20px',
  paddingTop: 28,
  background: 'var(--accent-dark-shade-1)',
  borderRadius: '24px 24px 0 0',
};
