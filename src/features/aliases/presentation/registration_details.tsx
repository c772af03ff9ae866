/*
 * Lists what a registration links and costs, as rows of label and value on a card. The amounts
 * arrive as finished texts and aren't added up here, so the total is the one that the cost brings.
 */
import type { ReactNode } from 'react';
import { shortenAddress } from '#/core/address/shorten_address';
import type { AliasCost } from '#/core/aliases/alias_service';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { tint } from '#/design_system/theme/tint';
import { AliasMessages } from '#/l10n/alias_messages';
import styles from './registration_details.module.css';

interface RegistrationDetailsProps {
  readonly alias: string;
  readonly address: string;
  readonly cost: AliasCost | null;
}

const divider = tint(0x24325a96);

export function RegistrationDetails({ alias, address, cost }: RegistrationDetailsProps) {
  return (
    <AccentSurface variant="card" padding="4px 18px">
      <dl className={styles.rows} style={{ '--divider': divider }}>
        <Row label={AliasMessages.alias}>@{alias}</Row>
        <Row label={AliasMessages.linksTo}>{shortenAddress(address)}</Row>
        <Row label={AliasMessages.registrationBurn}>{inZano(cost?.rewardZano)}</Row>
        <Row label={AliasMessages.networkFee}>{inZano(cost?.feeZano)}</Row>
        <Row label={AliasMessages.totalCost} isTotal>
          {inZano(cost?.totalZano)}
        </Row>
      </dl>
    </AccentSurface>
  );
}

/**
 * The bdi keeps the direction of a value apart from the text around it. Without isTotal the
 * data-total attribute is left out.
 */
function Row({ label, isTotal, children }: { label: string; isTotal?: boolean; children: ReactNode }) {
  return (
    <div className={styles.row} data-total={isTotal}>
      <dt>{label}</dt>
      <dd>
        <bdi>{children}</bdi>
      </dd>
    </div>
  );
}

/**
 * The default stands in for undefined, which is what a null cost gives through the optional
 * chaining: the row then reads '— ZANO'. An amount of '1' reads '1 ZANO'.
 */
function inZano(amount = '—'): string {
  return `${amount} ZANO`;
}
