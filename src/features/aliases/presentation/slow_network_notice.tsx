import { useEffect, useState } from 'react';
import { HourglassIcon } from '#/design_system/icons/icons';
import { AliasMessages } from '#/l10n/alias_messages';
import { startTimer } from '#/toolkit/timers';
import { Notice } from './notice';

/** Longer than a node that works takes to answer. */
const patienceMs = 5000;

/** Stands beside a spinner, and says why that is still there when it has been for long. */
export function SlowNetworkNotice() {
  const [isOverdue, setIsOverdue] = useState(false);
  useEffect(() => startTimer(patienceMs, () => setIsOverdue(true)), []);
  return isOverdue && <Notice icon={HourglassIcon} text={AliasMessages.stillWaiting} />;
}
