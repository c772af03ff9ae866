/*
 * Shows columns whose gaps open with the room they get: three boxes of different heights, one
 * column nested in another, and one that is balanced. The steps have a fixed height and the gaps
 * known limits, so the expected spacing can be worked out by hand for each sample. The `data-key`
 * attributes tell the samples apart in the page.
 */
import type { ReactNode } from 'react';
import { Sample, Samples } from '../gallery/samples';
import { SpreadColumn } from './spread_column';
import { SpreadGap } from './spread_gap';

function Step({ width, children }: { width?: number; children?: ReactNode }) {
  return (
    <p
      className="title-small"
      style={{ width, height: 40, padding: '10px 0', background: 'var(--accent-dark-shade-3)' }}
    >
      {children}
    </p>
  );
}

/**
 * One element serves several gaps, as React elements are only descriptions. It sets no height: the
 * gap has to stretch it.
 */
const line = <span style={{ width: 2, background: 'var(--accent-primary)' }} />;

/** With both gaps shut the content is 144 high. */
function Payment({ height, name }: { height: number; name: string }) {
  // The gaps can open by 12 + 4 = 16, so the content ends at 160. At 152 half of that is used,
  // giving gaps of 18 and 14; at 184 there are 24 left over to centre in.
  return (
    <div style={{ height, outline: '1px dashed var(--line)' }} data-key={name}>
      <SpreadColumn mainAxisAlignment="center">
        <Step>Sent</Step>
        <SpreadGap min={12} max={24}>
          {line}
        </SpreadGap>
        <Step>In a block</Step>
        <SpreadGap min={12} max={16}>
          {line}
        </SpreadGap>
        <Step>Received</Step>
      </SpreadColumn>
    </div>
  );
}

export default function Spread() {
  // Nested, the outer column counts the inner gap too: 20 + 60 = 80. Balanced, the widths 150, 75
  // and 75 have a mean of 100, so the inset is 50.
  return (
    <Samples>
      <Sample title="Gaps shut, half open, open">
        <div style={{ display: 'grid', gridTemplateColumns: '1fr 1fr 1fr', gap: 12, height: 184 }}>
          <Payment name="shut" height={100} />
          <Payment name="half" height={152} />
          <Payment name="open" height={184} />
        </div>
      </Sample>
      <Sample title="One column in another">
        <div style={{ height: 200, outline: '1px dashed var(--line)' }} data-key="nested">
          <SpreadColumn>
            <Step>Sent</Step>
            <SpreadGap min={10} max={30} />
            <SpreadColumn>
              <Step>In a block</Step>
              <SpreadGap min={10} max={70}>
                {line}
              </SpreadGap>
              <Step>Received</Step>
            </SpreadColumn>
          </SpreadColumn>
        </div>
      </Sample>
      <Sample title="Balanced">
        <div style={{ display: 'grid', justifyItems: 'center' }} data-key="balanced">
          <SpreadColumn crossAxisAlignment="start" balanced>
            <Step width={150}>The widest step</Step>
            <SpreadGap min={12} max={12}>
              {line}
            </SpreadGap>
            <Step width={75}>A short</Step>
            <SpreadGap min={12} max={12}>
              {line}
            </SpreadGap>
            <Step width={75}>Another</Step>
          </SpreadColumn>
        </div>
      </Sample>
    </Samples>
  );
}
