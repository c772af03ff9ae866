import { isContactAddress } from '#/core/contacts/is_contact_address';
import type { TransferRequest } from '#/core/payments/transfer_request';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendRecipientCard } from '#/design_system/payment/send_recipient_card';
import { SendStep } from '#/design_system/payment/send_step';
import { showContactEditSheet } from '#/features/contacts/presentation/contact_edit_sheet';
import { useKnownRecipient } from '#/features/contacts/presentation/use_known_recipient';
import { SendMessages } from '#/l10n/send_messages';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { SendReset } from '../send_event';
import type { SendScreenProps } from '../send_screen_props';
import type { SendState } from '../send_state';
import styles from './send_success_view.module.css';
import { SentAmountCard } from './sent_amount_card';
import { SentDetailsCard } from './sent_details_card';
import { SentLinks } from './sent_links';
import { SuccessHeader } from './success_header';

/** The payment has left. It is followed here until nothing undoes it any more. */
export function SendSuccessView({ state, add, onLeave }: SendScreenProps) {
  const { coin, confirmationProgress, hasFailed, request, sentAt, txHashes } = state;
  const [first, ...others] = txHashes;
  return (
    <SendStep
      bar={
        <SendCtaBar
          label={SendMessages.done}
          onPressed={onLeave}
          viewKey="send_success_done"
          secondaryLabel={SendMessages.sendAnother}
          onSecondary={() => add(new SendReset())}
          secondaryKey="send_success_send_another"
        />
      }
    >
      <SuccessHeader hasFailed={hasFailed} sentAt={sentAt} progress={confirmationProgress} />
      {request && <Payment state={state} request={request} />}
      {first !== undefined && <SentLinks coin={coin} hashes={[first, ...others]} />}
    </SendStep>
  );
}

function Payment({ state, request }: { state: SendState; request: TransferRequest }) {
  const { coin, requestUsdValue, resolvedAliasName: alias } = state;
  const { destination } = request;
  const router = useRouter();
  const recipient = useKnownRecipient(destination, coin);
  const save = () =>
    void showContactEditSheet(router, {
      initialAddress: destination,
      initialName: alias ?? undefined,
      initialCoin: coin,
    });
  return (
    <div className={styles.cards}>
      <SentAmountCard
        coin={coin}
        request={request}
        usdValue={requestUsdValue}
        walletName={openWalletName()}
      />
      <SendRecipientCard
        address={destination}
        alias={alias}
        name={recipient?.label}
        onSave={recipient === null && isContactAddress(destination, coin) ? save : undefined}
        keyPrefix="send_success"
      />
      <SentDetailsCard state={state} request={request} />
    </div>
  );
}

function openWalletName(): string | null {
  const { walletId } = sl.get(walletSessionManagerToken);
  return walletId === null ? null : (sl.get(walletRegistryToken).byId(walletId)?.displayName ?? null);
}
