/*
 * Shows the floating tab bar in the gallery with different sets of tabs, disabled ones and hidden.
 * `LiveBar` keeps the selected branch in its own state, so the tabs can be tried without a router.
 */
import { useState } from 'react';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { FloatingTab } from './floating_tab';
import { FloatingTabBar } from './floating_tab_bar';

const { home, network, browser } = FloatingTab;
const all = new Set([0, 1, 2]);

function LiveBar({ tabs, enabled = all, visible = true }: LiveBarProps) {
  // Starts on the first tab given, by its branch and not its position.
  const [index, select] = useState(tabs[0]?.branch ?? 0);
  return (
    <div style={{ position: 'relative', height: 130 }}>
      <FloatingTabBar
        currentIndex={index}
        onTap={select}
        tabs={tabs}
        visible={visible}
        enabledBranches={enabled}
      />
    </div>
  );
}

interface LiveBarProps {
  readonly tabs: readonly FloatingTab[];
  readonly enabled?: ReadonlySet<number>;
  readonly visible?: boolean;
}

/**
 * The sample without a wallet puts the network tab first for that reason: the bar starts on branch
 * 1, the only one enabled there.
 */
export default function TabBars() {
  return (
    <Samples>
      <Sample title="A wallet with a browser">
        <LiveBar tabs={[home, network, browser]} />
      </Sample>
      <Sample title="A wallet without one">
        <LiveBar tabs={[home, network]} />
      </Sample>
      <Sample title="No wallet">
        <LiveBar tabs={[network, home]} enabled={new Set([1])} />
      </Sample>
      <Sample title="Hidden">
        <LiveBar tabs={[home, network]} visible={false} />
      </Sample>
    </Samples>
  );
}
