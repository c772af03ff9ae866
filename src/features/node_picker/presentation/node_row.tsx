/*
 * Draws one node as a button that chooses it, with an optional remove button beside it. The row
 * keeps no state: the parent passes in the node, its verdict and the flags, and hears of taps
 * through the callbacks. The remove button is a sibling of the choice button, not a child, so a
 * tap on it does not run onTap as well.
 */
import type { DaemonNode } from '#/core/nodes/daemon_node';
import { IconButton } from '#/design_system/controls/icon_button';
import { CheckCircleIcon, DeleteIcon, NodeIcon } from '#/design_system/icons/icons';
import { CountryFlagBadge } from '#/design_system/surfaces/country_flag_badge';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { NodePickerMessages } from '#/l10n/node_picker_messages';
import { LatencyBadge } from './latency_badge';
import type { NodeVerdict } from './node_picker_state';
import styles from './node_row.module.css';

interface NodeRowProps {
  readonly node: DaemonNode;
  readonly verdict: NodeVerdict;
  /** The user wants it. */
  readonly isChosen: boolean;
  /** In use, though nobody has chosen it: it was the fastest, or the one that still answers. */
  readonly isPicked: boolean;
  /**
   * While true, a spinner takes the place of the latency badge. The button is not disabled by it,
   * so onTap can still fire.
   */
  readonly isSwitching: boolean;
  readonly onTap: () => void;
  /** Left out: it is no custom node. */
  readonly onRemove?: () => void;
}

export function NodeRow({ node, verdict, isChosen, isPicked, isSwitching, onTap, onRemove }: NodeRowProps) {
  // The region is both the tooltip and the spoken label of the flag, so a null region leaves the
  // flag out, whatever countryCode holds.
  const { address, countryCode, label, region } = node;
  // The check mark follows isChosen alone; a row with only isPicked set keeps the node icon and
  // shows the active text instead.
  const RowIcon = isChosen ? CheckCircleIcon : NodeIcon;
  // Such a node shows its address once, as the label, and gets no subtitle.
  const isNameless = label === address;
  return (
    <div className={styles.row}>
      <button
        type="button"
        className={styles.choice}
        aria-pressed={isChosen}
        data-key={`node_${address}`}
        data-ripple
        onClick={onTap}
      >
        <RowIcon size={22} className={styles.icon} />
        <span className={styles.names}>
          <span className={styles.title}>
            {region !== null && (
              <span title={region}>
                <CountryFlagBadge countryCode={countryCode} semanticLabel={region} />
              </span>
            )}
            <bdi className={styles.label} data-is-address={isNameless}>
              {label}
            </bdi>
          </span>
          {!isNameless && <bdi className={styles.subtitle}>{address}</bdi>}
          <span className={styles.state}>
            {isPicked && <span className={styles.active}>{NodePickerMessages.active}</span>}
            {isSwitching ? <ProgressCircle size={18} thickness={2.5} /> : <LatencyBadge verdict={verdict} />}
          </span>
        </span>
      </button>
      {onRemove && (
        <IconButton
          label={`${NodePickerMessages.removeCustom}: ${address}`}
          icon={DeleteIcon}
          size={20}
          className={styles.remove}
          viewKey={`node_remove_${address}`}
          onPressed={onRemove}
        />
      )}
    </div>
  );
}
