/*
 * Lists a token's symbol, name, decimals and contract address as pairs of label and value, in a
 * description list. The card only formats what it is given, and each pair goes through the same
 * row.
 */
import type { ReactNode } from 'react';
import { shortenAddress } from '#/core/address/shorten_address';
import type { Asset } from '#/core/assets/asset';
import { ScaleDown } from '#/design_system/layout/scale_down';
import { AddTokenMessages } from '#/l10n/add_token_messages';
import styles from './token_preview_card.module.css';

interface TokenPreviewCardProps {
  readonly token: Asset;
  /** What the chain calls the token's address. */
  readonly addressLabel: string;
}

/** What the network says of a token that isn't in the list yet. */
export function TokenPreviewCard({ token, addressLabel }: TokenPreviewCardProps) {
  // A token without a contract gets an empty string to shorten. Zero decimals still show as "0",
  // since React renders the number zero.
  const { ticker, name, decimals, contract } = token;
  return (
    <dl className={styles.card} data-key="add_token_preview">
      <Row label={AddTokenMessages.addTokenSymbol}>{ticker}</Row>
      <Row label={AddTokenMessages.addTokenName}>{name}</Row>
      <Row label={AddTokenMessages.addTokenDecimals}>{decimals}</Row>
      <Row label={addressLabel}>
        <ScaleDown>{shortenAddress(contract ?? '')}</ScaleDown>
      </Row>
    </dl>
  );
}

/**
 * With dir="auto" the browser takes the direction from the value's own text, so a right-to-left
 * name reads properly beside a left-to-right label.
 */
function Row({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className={styles.row}>
      <dt className={styles.label}>{label}</dt>
      <dd className={styles.value} dir="auto">
        {children}
      </dd>
    </div>
  );
}
