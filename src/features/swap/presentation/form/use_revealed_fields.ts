import { type RefObject, useEffect, useRef } from 'react';
import type { UnifiedSwapState } from '../unified_swap_state';

/** Scrolls the fields into sight when one of them has to be filled in that nobody has asked for before. */
export function useRevealedFields(state: UnifiedSwapState): RefObject<HTMLDivElement | null> {
  const fields = useRef<HTMLDivElement>(null);
  const { destinationAddress, destinationMemo, memoRequired, refundAddress, refundRequired } = state;
  const lacksRefund = refundRequired && refundAddress.trim() === '';
  const lacksMemo = memoRequired && destinationAddress.trim() !== '' && destinationMemo.trim() === '';
  const isIncomplete = lacksRefund || lacksMemo;
  useEffect(() => {
    if (isIncomplete) {
      void fields.current?.scrollIntoView({ block: 'end', behavior: 'smooth' });
    }
  }, [isIncomplete]);
  return fields;
}
