/*
 * Collects sample sheets for what web apps of Zano ask, so that they can be looked at side by side
 * in the gallery. Two access requests are written out, and each entry of sampleSpendings adds a
 * spending sheet under its own title. SheetSamples gets them as one record from title to sheet.
 */
import type { ReactNode } from 'react';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { companionPermissions } from '#/core/dapps/dapp_permission_store';
import { SheetSamples } from '#/design_system/gallery/sheet_samples';
import { sampleSpendings } from '../../testing/sample_spendings';
import { CompanionAccessRequest, CompanionSpendRequest } from '../../zano/companion_requests';
import { CompanionAccessView } from './zano/companion_access_view';
import { CompanionSpendView } from './zano/companion_spend_view';

/**
 * The views need an onAnswer; here the buttons may be pressed without any effect.
 */
const press = () => {};
const requester = { tabId: '', host: 'trade.zano.org', address: sampleAddresses.zano };
/** Its end tells whose it is. */
const longHost = 'secure.login.your-bank.com.session-8fd02c19a7.example:8443';

/** What web apps for Zano ask. */
export default function DappSheets() {
  // Titles are the record's keys. The spendings are spread in last, so one titled "access" would
  // replace the sample above.
  const sheets: Readonly<Record<string, ReactNode>> = {
    access: (
      <CompanionAccessView
        request={new CompanionAccessRequest(requester, companionPermissions)}
        onAnswer={press}
      />
    ),
    'access for a long name': (
      <CompanionAccessView
        request={new CompanionAccessRequest({ ...requester, host: longHost }, ['history'])}
        onAnswer={press}
      />
    ),
    ...Object.fromEntries(
      Object.entries(sampleSpendings).map(([title, spending]) => [
        title,
        <CompanionSpendView
          key={title}
          request={new CompanionSpendRequest(requester, spending)}
          onAnswer={press}
        />,
      ]),
    ),
  };
  return <SheetSamples sheets={sheets} />;
}
