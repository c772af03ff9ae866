/*
 * Lets the user choose between the kinds of address and explains the chosen one below. The control
 * knows only positions, so the kinds are turned into labels and the pressed position back into a
 * kind.
 */
import type { ReceiveAddressKind } from '#/core/wallet/receive_address_kind';
import { SegmentedPillControl } from '#/design_system/controls/segmented_pill_control';
import { ReceiveMessages } from '#/l10n/receive_messages';
import styles from './receive_address_kind_selector.module.css';

interface ReceiveAddressKindSelectorProps {
  /**
   * Their order is the order of the segments.
   */
  readonly kinds: readonly ReceiveAddressKind[];
  readonly selected: ReceiveAddressKind;
  readonly onChanged: (kind: ReceiveAddressKind) => void;
}

/**
 * The `Record` type makes a new kind without a caption fail to compile.
 */
const captions: Record<ReceiveAddressKind, string> = {
  unified: ReceiveMessages.unifiedCaption,
  transparent: ReceiveMessages.transparentCaption,
  sapling: ReceiveMessages.saplingCaption,
};

export function ReceiveAddressKindSelector({ kinds, selected, onChanged }: ReceiveAddressKindSelectorProps) {
  return (
    <div data-key="receive_address_kind">
      <SegmentedPillControl
        labels={kinds.map((kind) => ReceiveMessages[kind])}
        selectedIndex={Math.max(0, kinds.indexOf(selected))}
        onChanged={(index) => {
          // A position outside the list gives undefined, and then nothing is reported.
          const kind = kinds[index];
          if (kind) {
            onChanged(kind);
          }
        }}
      />
      <p className={styles.caption} data-key="receive_address_kind_caption">
        {captions[selected]}
      </p>
    </div>
  );
}
