import { SpreadColumn } from './spread_column';
import { SpreadGap } from './spread_gap';

const line = <span style={{ width: 2, justifySelf: 'center', background: 'var(--accent-primary)' }} />;

function Step({ children }: { children: string }) {
  return (
    <p className="title-medium" style={{ padding: 8, background: 'var(--accent-dark-shade-2)' }}>
      {children}
    </p>
  );
}

export default function Spread() {
  return (
    <SpreadColumn mainAxisAlignment="center">
      <Step>Badge</Step>
      <SpreadGap min={12} max={124} />
      <Step>Payment received</Step>
      <SpreadGap min={12} max={24} />
      <SpreadColumn crossAxisAlignment="start" balanced>
        <Step>Seen by the network, which takes a moment</Step>
        <SpreadGap min={12} max={64}>
          {line}
        </SpreadGap>
        <Step>In a block</Step>
        <SpreadGap min={12} max={64}>
          {line}
        </SpreadGap>
        <Step>Yours</Step>
      </SpreadColumn>
    </SpreadColumn>
  );
}
