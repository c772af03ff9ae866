/*
 * Lays out an address that has been read, with the QR code, the choices and the request for an
 * amount. What the user types is held here, and each render derives the request from it and the
 * bloc's state, so the code, the amount field and the action bar agree. Choices go out through the
 * actions and come back as a new state. If a deposit section is given, it replaces all of this but
 * the note on practice coins.
 */
import { type ComponentType, useState } from 'react';
import { AssetDropdownPicker } from '#/design_system/assets/asset_dropdown_picker';
import { glideChildren } from '#/design_system/layout/glide_children';
import { AccentDivider } from '#/design_system/surfaces/accent_divider';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { ReceiveMessages } from '#/l10n/receive_messages';
import { hasPaymentRequestUri } from '../domain/payment_request_uri';
import { AddressNote } from './address_note';
import { newAddressNote } from './new_address_note';
import { ReceiveActionBar } from './receive_action_bar';
import type { ReceiveActions } from './receive_actions';
import { ReceiveAddressBlock } from './receive_address_block';
import { ReceiveAddressKindSelector } from './receive_address_kind_selector';
import { ReceiveAmountField } from './receive_amount_field';
import styles from './receive_body.module.css';
import { ReceiveQrCard } from './receive_qr_card';
import { describeRequest, emptyRequest } from './receive_request';
import type { ReceiveState } from './receive_state';

interface ReceiveBodyProps {
  readonly state: ReceiveState;
  /**
   * Passed apart from the state, whose own address is null until one has been read.
   */
  readonly address: string;
  readonly aliasHandle: string | null;
  readonly actions: ReceiveActions;
  readonly DepositSection: ComponentType<{ readonly address: string }> | undefined;
}

/** Keeps what the user has typed for as long as the address shows. */
export function ReceiveBody({ state, address, aliasHandle, actions, DepositSection }: ReceiveBodyProps) {
  const { coin, asset, assets, addressKinds, addressKind } = state;
  // React needs the same hooks on each render, so this one stays above the early return for the
  // deposit section.
  const [input, setInput] = useState(emptyRequest);
  // Derived and not stored, so a price that arrives later counts without new typing: "12" in
  // dollars asks for 12 of the asset while there is no price, and for 3 once the price is 4.
  const request = describeRequest(state, address, input);
  const note = newAddressNote(state);
  // Either false, which React renders as nothing, or the note that both layouts below put first.
  const practiceNote = state.holdsPracticeCoins && (
    <AddressNote
      title={ReceiveMessages.practiceCoins}
      text={ReceiveMessages.practiceCoinsNote(coin.ticker)}
    />
  );
  if (DepositSection) {
    // The address is the key, so a change of address builds the section anew and no state of the
    // former one is carried over.
    return (
      <div className={styles.content}>
        {practiceNote}
        <DepositSection key={address} address={address} />
      </div>
    );
  }
  // The pickers appear only from two entries up, and the amount field only for assets that have a
  // payment URI.
  return (
    <>
      <div className={styles.content}>
        {practiceNote}
        <AccentSurface variant="card" padding={16} viewKey="receive_card">
          <div ref={glideChildren} className={styles.card}>
            {assets.length > 1 && (
              <AssetDropdownPicker assets={assets} selected={asset} onChanged={actions.selectAsset} />
            )}
            <ReceiveQrCard data={request.qrData} asset={asset} caption={request.scanCaption} />
            <AccentDivider />
            {addressKinds.size > 1 && (
              <ReceiveAddressKindSelector
                kinds={[...addressKinds.keys()]}
                selected={addressKind}
                onChanged={actions.selectKind}
              />
            )}
            <ReceiveAddressBlock address={address} coin={coin} aliasHandle={aliasHandle} />
            {hasPaymentRequestUri(asset) && (
              <>
                <AccentDivider />
                <ReceiveAmountField state={state} request={request} input={input} onChanged={setInput} />
              </>
            )}
          </div>
        </AccentSurface>
        {note !== null && <AddressNote title={ReceiveMessages.newAddress} text={note} />}
      </div>
      <ReceiveActionBar address={address} paymentLink={request.paymentLink} actions={actions} />
    </>
  );
}
