/*
 * Draws the offer from its state: a wait, the offer itself, or the result once the backup is on.
 * The status picks the screen, and all three put their content into the same Step. Presses go up
 * through onTurnOn and onDone, and the next state comes back down as props. Error kinds stay plain
 * values until they are turned into text here, with the provider's name where the message takes
 * one.
 */
import type { ReactNode } from 'react';
import { providerName } from '#/core/backup/transport/provider_name';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { CloudCheckIcon, CloudSyncIcon, CloudUploadIcon } from '#/design_system/icons/icons';
import { StepNote } from '#/design_system/steps/step_note';
import setupText from '#/design_system/steps/step_text.module.css';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { CloudBackupMessages } from '#/l10n/cloud_backup_messages';
import { CloudBackupOfferMessages } from '#/l10n/cloud_backup_offer_messages';
import { useStepFocus } from '#/toolkit/navigation/use_step_focus';
import { RestoreMessage } from '../steps/restore_message';
import type { CloudBackupOfferError } from './cloud_backup_offer_error';
import type { CloudBackupOfferState } from './cloud_backup_offer_state';
import styles from './cloud_backup_offer_view.module.css';

interface CloudBackupOfferViewProps {
  readonly state: CloudBackupOfferState;
  readonly onTurnOn: () => void;
  readonly onDone: () => void;
}

export function CloudBackupOfferView({ state, onTurnOn, onDone }: CloudBackupOfferViewProps) {
  switch (state.status) {
    case 'offering':
      return <Offer state={state} onTurnOn={onTurnOn} onDone={onDone} />;
    case 'on':
      return <Outcome state={state} onDone={onDone} />;
    // 'checking', 'turningOn' and 'skipped' end here. Only 'turningOn' adds text; the other two
    // show the bare circle.
    default:
      return <Waiting state={state} />;
  }
}

/** Stays as long as the work does: it can't be left. */
function Waiting({ state: { provider, status } }: Pick<CloudBackupOfferViewProps, 'state'>) {
  return (
    <Step>
      <div className={setupText.centred}>
        <ProgressCircle />
        {status === 'turningOn' && (
          <>
            <p className={setupText.text} role="status">
              {CloudBackupMessages.cloudBackupOfferWorking(providerName(provider))}
            </p>
            <StepNote text={CloudBackupMessages.keepOpen} tone="dim" />
          </>
        )}
      </div>
    </Step>
  );
}

/**
 * A failed try comes back to this screen, now with the error note. Declining calls the same onDone
 * as continuing after success, so the caller isn't told which of the two it was.
 */
function Offer({ state, onTurnOn, onDone }: CloudBackupOfferViewProps) {
  const provider = providerName(state.provider);
  const { laterInSettings, notNow, turnOn, writeDownPhrase } = CloudBackupOfferMessages;
  return (
    <Step
      actions={
        <>
          <ZareriCtaButton label={turnOn} viewKey="cloud_backup_offer_turn_on" onPressed={onTurnOn} />
          <button
            type="button"
            className={setupText.quiet}
            data-key="cloud_backup_offer_not_now"
            onClick={onDone}
          >
            {notNow}
          </button>
        </>
      }
    >
      <RestoreMessage
        icon={CloudUploadIcon}
        tone="accent"
        title={CloudBackupMessages.cloudBackupOfferTitle(provider)}
        titleKey="cloud_backup_offer_title"
        text={CloudBackupMessages.cloudBackupExplainer(provider)}
      >
        <ul className={styles.points}>
          <li>{CloudBackupMessages.cloudBackupDisclosureAccount(provider)}</li>
          <li>{writeDownPhrase}</li>
        </ul>
        {state.error && (
          <div ref={showOnSmallPhones}>
            <StepNote
              text={`${errorText(state.error, provider)} ${laterInSettings}`}
              tone="error"
              viewKey="cloud_backup_offer_error"
            />
          </div>
        )}
      </RestoreMessage>
    </Step>
  );
}

/**
 * The backup is on whenever this is drawn, so an error doesn't take that back; it explains why the
 * wallet isn't covered yet.
 */
function Outcome({ state, onDone }: Pick<CloudBackupOfferViewProps, 'state' | 'onDone'>) {
  const { error, walletCovered } = state;
  const provider = providerName(state.provider);
  const { isOn, keepsTrying, proceed, soon } = CloudBackupOfferMessages;
  // Shown only while the wallet isn't covered. With 'quota' it is the quota text followed by
  // keepsTrying, and without an error it is soon.
  const later = error ? `${errorText(error, provider)} ${keepsTrying}` : soon;
  return (
    <Step
      actions={<ZareriCtaButton label={proceed} viewKey="cloud_backup_offer_continue" onPressed={onDone} />}
    >
      <RestoreMessage
        icon={walletCovered ? CloudCheckIcon : CloudSyncIcon}
        tone="accent"
        title={walletCovered ? CloudBackupMessages.cloudBackupOfferDoneTitle(provider) : isOn}
        titleKey="cloud_backup_offer_result"
        text={walletCovered ? CloudBackupMessages.cloudBackupOfferDoneBody(provider) : later}
      />
    </Step>
  );
}

/**
 * The actions are a sibling of the scrolling content, so they don't scroll with it. A wait passes
 * none and gets no bar.
 */
function Step({ actions, children }: { actions?: ReactNode; children: ReactNode }) {
  // The three screens are different components, so changing between them mounts a new Step and
  // this hook starts afresh.
  const content = useStepFocus<HTMLDivElement>();
  return (
    <div className={styles.step}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: On a low screen it scrolls, and keys have to get there. */}
      <div ref={content} className={styles.content} tabIndex={0} data-takes-focus>
        {children}
      </div>
      {actions && <div className={styles.actions}>{actions}</div>}
    </div>
  );
}

/** There the end of the text lies below the edge. */
function showOnSmallPhones(error: HTMLElement | null): void {
  // React calls this ref with the element when the note appears and with null when it goes. The
  // function keeps its identity, so a mere re-render doesn't scroll again, but a second failed try
  // does, because 'turningOn' removes the note in between.
  void error?.scrollIntoView({ block: 'center' });
}

function errorText(error: CloudBackupOfferError, provider: string): string {
  switch (error) {
    case 'unreachable':
      return CloudBackupMessages.unreachable(provider);
    case 'noAccount':
      return CloudBackupMessages.cloudBackupErrorNoAccount(provider);
    case 'restricted':
      return CloudBackupMessages.cloudBackupErrorRestricted(provider);
    case 'quota':
      return CloudBackupMessages.cloudBackupErrorQuota(provider);
    case 'notConfigured':
      return CloudBackupMessages.cloudBackupNotConfigured(provider);
    case 'unsupported':
      return CloudBackupMessages.unavailable;
    // Left for the lookup are 'offline', 'wrongPassword', 'needsNewerApp', 'cancelled', 'diskFull'
    // and 'generic'. A new kind without its own case lands here too and needs an entry in errors.
    default:
      return CloudBackupMessages.errors[error];
  }
}
