/*
 * Lays out the node picker: the automatic row, the nodes in the order that the state gives them,
 * and a form for an address of the user's own. It holds no state and decides nothing about a tap,
 * but passes it to the callbacks. What is chosen, in use or being switched to is worked out from
 * the state on each render.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { endTyping } from '#/core/navigation/close_keyboard';
import type { DaemonNode } from '#/core/nodes/daemon_node';
import { exactText } from '#/design_system/controls/exact_text';
import { guardTaps } from '#/design_system/controls/guard_taps';
import { HeaderCircleButton } from '#/design_system/controls/header_circle_button';
import { KeepsText } from '#/design_system/controls/keeps_text';
import { TextField } from '#/design_system/controls/text_field';
import { RefreshIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { NodePickerMessages } from '#/l10n/node_picker_messages';
import { AutomaticRow } from './automatic_row';
import type { NodePickerState } from './node_picker_state';
import styles from './node_picker_view.module.css';
import { NodeRow } from './node_row';

interface NodePickerViewProps {
  readonly coin: CoinType;
  readonly state: NodePickerState;
  /** Left out: there is no page to go back to. */
  readonly onBack?: () => void;
  /**
   * Out of reach while a round is running, because the spinner then takes the place of the button.
   */
  readonly onRefresh: () => void;
  readonly onAutomatic: () => void;
  /**
   * Called for a tap on any row, also that of the node already chosen or one on another network,
   * so the receiver has to sort these out.
   */
  readonly onSelect: (node: DaemonNode) => void;
  /**
   * Comes only from nodes that the user added, since the row of a preset gets no handler.
   */
  readonly onRemove: (node: DaemonNode) => void;
  /**
   * Gets the whole text of the field on each change. The field shows state.typedAddress, so the
   * receiver must put the text there or the typing is lost.
   */
  readonly onType: (address: string) => void;
  /**
   * Carries no address: the receiver takes the one that was last handed to onType.
   */
  readonly onAdd: () => void;
}

export function NodePickerView({ coin, state, onBack, onRefresh, ...actions }: NodePickerViewProps) {
  const { activeNode, isAutomatic, isProbing, nodeInUse, switchingTo } = state;
  return (
    <ZareriScaffold
      title={NodePickerMessages.title(coin.displayName)}
      onBack={onBack}
      action={
        isProbing ? (
          <span className={styles.probing}>
            <ProgressCircle size={20} thickness={2.5} />
          </span>
        ) : (
          <HeaderCircleButton
            semanticLabel={NodePickerMessages.refresh}
            viewKey="node_refresh"
            onTap={onRefresh}
          >
            <RefreshIcon size={20} />
          </HeaderCircleButton>
        )
      }
    >
      <div ref={guardTaps} className={styles.page}>
        <SettingsSection title={NodePickerMessages.nodes}>
          <AutomaticRow
            isChosen={isAutomatic}
            isPicking={state.isPickingFastest}
            onTap={actions.onAutomatic}
          />
          {state.orderedNodes.map((node) => {
            // In automatic mode no node counts as chosen, and the one in use is marked as picked
            // instead. If the user chose A while the wallet really asks B, A is chosen and B is
            // picked.
            const isChosen = node.address === activeNode.address && !isAutomatic;
            return (
              <NodeRow
                key={node.address}
                node={node}
                verdict={state.verdictOn(node)}
                isChosen={isChosen}
                isPicked={node.address === nodeInUse.address && !isChosen}
                isSwitching={node.address === switchingTo}
                onTap={() => actions.onSelect(node)}
                onRemove={node.isPreset ? undefined : () => actions.onRemove(node)}
              />
            );
          })}
        </SettingsSection>
        <SettingsSection title={NodePickerMessages.customNode}>
          <KeepsText isFilled={state.typedAddress !== ''}>
            <form
              className={styles.custom}
              onSubmit={(event) => {
                // Without this the browser would submit the form itself and load the page anew.
                // The button and the Enter key both end up here.
                event.preventDefault();
                endTyping();
                actions.onAdd();
              }}
            >
              <TextField
                hint={NodePickerMessages.customHint}
                value={state.typedAddress}
                {...exactText}
                inputMode="url"
                enterKeyHint="done"
                viewKey="node_custom_field"
                onChange={({ target }) => actions.onType(target.value)}
              />
              <button type="submit" className="text-button" data-key="node_custom_add" data-ripple>
                {NodePickerMessages.addAndSelect}
              </button>
            </form>
          </KeepsText>
        </SettingsSection>
      </div>
    </ZareriScaffold>
  );
}
