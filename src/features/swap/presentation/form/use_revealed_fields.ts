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
    if (isIncomplete && fields.current) {
      reveal(fields.current);
    }
  }, [isIncomplete]);
  return fields;
}

/** The figure that is typed stays in sight, if there is room for it and the empty field. */
function reveal(fields: HTMLElement): void {
  const form = fields.parentElement;
  const field = fields.querySelector('input:placeholder-shown');
  if (!form || !field) {
    return;
  }
  const before = form.scrollTop;
  void fields.scrollIntoView({ block: 'end' });
  const whole = form.scrollTop;
  void form.querySelector('output')?.scrollIntoView({ block: 'nearest' });
  const isFieldSeen = field.getBoundingClientRect().bottom < form.getBoundingClientRect().bottom;
  const top = isFieldSeen ? form.scrollTop : whole;
  form.scrollTop = before;
  form.scrollTo({ top, behavior: 'smooth' });
}
