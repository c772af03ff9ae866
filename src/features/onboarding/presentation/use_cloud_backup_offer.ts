import { type ReactNode, useEffect, useRef, useState } from 'react';
import { sl } from '#/toolkit/locator';
import { type CloudBackupOffer, cloudBackupOfferToken } from './cloud_backup_offer';

interface CheckedOffer {
  readonly offer: CloudBackupOffer;
  readonly isWorthwhile: Promise<boolean>;
}

/** `onDone` is called when the user has answered the offer, or at once when there is none to make. */
export function useCloudBackupOffer(onDone: () => void) {
  const prepared = useRef<CheckedOffer | null>(null);
  const [step, setStep] = useState<ReactNode>(null);
  useEffect(() => () => prepared.current?.offer.close(), []);

  /** Finds out whether to make the offer, while the user is busy with something else. */
  const prepare = () => {
    if (!prepared.current && sl.isRegistered(cloudBackupOfferToken)) {
      const offer = sl.get(cloudBackupOfferToken);
      prepared.current = { offer, isWorthwhile: offer.check() };
    }
  };
  const show = async () => {
    const { current } = prepared;
    if (await current?.isWorthwhile) {
      setStep(current?.offer.build(onDone));
    } else {
      onDone();
    }
  };
  return { step, prepare, show };
}
