/*
 * Lays out the alert cards directly in the gallery page, without a router, route or barrier, so
 * that their looks can be compared. The samples go from one action to three, then to a card with a
 * text field, the wallet deletion dialog and the sheet's content. Since nothing here can close,
 * the handlers do nothing.
 */
import { Sample, Samples } from '../gallery/samples';
import { AppAlert, type AppAlertAction } from './app_alert';
import { AppAlertTextField } from './app_alert_text_field';
import { ComingSoonSheet } from './coming_soon_sheet';
import { DeleteWalletConfirmDialog } from './delete_wallet_confirm_dialog';

/**
 * Still needed although it is empty: AppAlert disables a button that has no onPressed. The middle
 * action of the three-action sample leaves it out, so that button shows the disabled look. That
 * sample is also the only one here with more than two actions, which is what sets data-stacked.
 */
const press = () => {};
/**
 * Shared by the question and the rename sample, with cancel first because actions are given in
 * reading order.
 */
const cancel: AppAlertAction = { label: 'Cancel', style: 'neutral', onPressed: press };
const save: AppAlertAction = { label: 'Save', style: 'preferred', onPressed: press };

export default function Alerts() {
  return (
    <Samples>
      <Sample title="A notice">
        <AppAlert
          title="Backup file saved"
          message="Keep it somewhere safe, away from this phone."
          actions={[{ label: 'OK', style: 'preferred', onPressed: press }]}
        />
      </Sample>
      <Sample title="A question without a title">
        <AppAlert message="Leave without saving?" actions={[cancel, save]} />
      </Sample>
      <Sample title="Labels that need more than their half">
        <AppAlert
          title="Stop the recovery?"
          message="Leaving now stops the scan."
          actions={[
            { label: 'Keep recovering', style: 'preferred', onPressed: press },
            { label: 'Stop and continue', style: 'destructive', onPressed: press },
          ]}
        />
      </Sample>
      <Sample title="Three actions, long texts">
        <AppAlert
          title="A title that doesn't fit into a single line"
          message="https://a-site-with-a-very-long-name.example/connect wants to see your address."
          actions={[
            { label: 'Not now', style: 'neutral', onPressed: press },
            { label: 'Never ask for this site again, whatever it wants', style: 'destructive' },
            { label: 'Connect', style: 'preferred', onPressed: press },
          ]}
        />
      </Sample>
      <Sample title="Typing into an alert">
        <AppAlert
          title="Rename wallet"
          content={<AppAlertTextField value="" hint="Wallet name" onChanged={press} />}
          actions={[cancel, save]}
        />
      </Sample>
      <Sample title="Deleting a wallet">
        {/* Out of reach: the fields of all screens would fight for the focus. */}
        <div inert>
          <DeleteWalletConfirmDialog name="Savings" decoyCount={2} recovering onClosed={press} />
        </div>
      </Sample>
      <Sample title="Coming soon">
        <ComingSoonSheet />
      </Sample>
    </Samples>
  );
}
