/*
 * Renders the choice between swapping, buying and selling; the current mode belongs to the parent,
 * which passes it in and hears of a new one through `onChanged`.
 */
import { SegmentedPillControl } from '#/design_system/controls/segmented_pill_control';
import { SwapScreenMessages } from '#/l10n/swap_screen_messages';
import styles from './swap_mode_tabs.module.css';
import type { SwapScreenMode } from './swap_ramp';

interface SwapModeTabsProps {
  readonly mode: SwapScreenMode;
  readonly onChanged: (mode: SwapScreenMode) => void;
}

/**
 * The order of the pills. Positions are translated both ways through this array, so index 1 is
 * "buy"; an index outside it falls back to "swap".
 */
const modes = ['swap', 'buy', 'sell'] as const;

export function SwapModeTabs({ mode, onChanged }: SwapModeTabsProps) {
  return (
    <div className={styles.tabs} data-key="swap_mode_tabs">
      <SegmentedPillControl
        selectedIndex={modes.indexOf(mode)}
        labels={modes.map((each) => SwapScreenMessages.modes[each])}
        onChanged={(index) => onChanged(modes[index] ?? 'swap')}
      />
    </div>
  );
}
