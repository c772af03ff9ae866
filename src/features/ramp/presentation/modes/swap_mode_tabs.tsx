/*
 * Turns the swap page's modes into a segmented control and its index back into a mode.
 */
import type { Ref } from 'react';
import { SegmentedPillControl } from '#/design_system/controls/segmented_pill_control';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import styles from './swap_mode_tabs.module.css';
import { type SwapScreenMode, swapScreenModes } from './swap_screen_mode';

interface SwapModeTabsProps {
  readonly ref?: Ref<HTMLDivElement>;
  readonly mode: SwapScreenMode;
  readonly onChanged: (mode: SwapScreenMode) => void;
}

export function SwapModeTabs({ ref, mode, onChanged }: SwapModeTabsProps) {
  // Labels and indexes both come from swapScreenModes, so they can't drift apart: 'sell' selects
  // index 2, and a change to index 1 reports 'buy'. An index outside the list would report 'swap'.
  return (
    <div ref={ref} className={styles.tabs} data-key="swap_mode_tabs">
      <SegmentedPillControl
        selectedIndex={swapScreenModes.indexOf(mode)}
        labels={swapScreenModes.map((each) => SwapFormMessages.modes[each])}
        onChanged={(index) => onChanged(swapScreenModes[index] ?? 'swap')}
      />
    </div>
  );
}
