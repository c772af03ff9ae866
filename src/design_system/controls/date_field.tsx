import { type ChangeEvent, useRef } from 'react';
import { KitMessages } from '#/l10n/kit_messages';
import { pressTimes } from '#/toolkit/navigation/press_times';
import { CalendarIcon, CloseIcon } from '../icons/icons';
import styles from './date_field.module.css';
import { TextField } from './text_field';

interface DateFieldProps {
  readonly label: string;
  readonly help?: string;
  /** A day, as its midnight in UTC. */
  readonly value: Date | null;
  /** The earliest day that can be chosen; the latest one is today. */
  readonly first: Date;
  readonly disabled?: boolean;
  readonly onChanged: (value: Date | null) => void;
  readonly viewKey?: string;
}

const mediumDate = new Intl.DateTimeFormat('en', { dateStyle: 'medium', timeZone: 'UTC' });

/** Shows a day. A tap opens the device's own calendar. */
export function DateField({ value, first, onChanged, ...field }: DateFieldProps) {
  const calendar = useRef<HTMLInputElement>(null);
  const openedAt = useRef(Number.NEGATIVE_INFINITY);
  const choose = () => calendar.current?.showPicker();
  const chooseByKey = () => {
    openedAt.current = performance.now();
    choose();
  };
  const change = ({ target, timeStamp }: ChangeEvent<HTMLInputElement>) => {
    // The calendar begins with today. A second Enter, or one that is held, takes that before anybody has seen it.
    const isUnread = target.value === today() && timeStamp - openedAt.current < pressTimes.pause;
    if (isUnread) {
      setTimeout(chooseByKey); // Once it has closed.
    } else {
      onChanged(target.valueAsDate);
    }
  };
  return (
    <div className={styles.field}>
      <input
        ref={calendar}
        className={styles.calendar}
        type="date"
        min={dayOf(first)}
        max={today()}
        value={value ? dayOf(value) : ''}
        tabIndex={-1}
        aria-hidden="true"
        onChange={change}
      />
      <TextField
        {...field}
        readOnly
        aria-haspopup="dialog"
        value={value ? mediumDate.format(value) : ''}
        onClick={choose}
        onKeyDown={({ key }) => (key === 'Enter' || key === ' ') && chooseByKey()}
        trailing={
          value ? (
            <button
              type="button"
              className="icon-button"
              disabled={field.disabled}
              aria-label={KitMessages.clearDate}
              data-ripple
              onClick={() => onChanged(null)}
            >
              <CloseIcon size={20} />
            </button>
          ) : (
            <span className="icon-button">
              <CalendarIcon size={20} />
            </span>
          )
        }
      />
    </div>
  );
}

/** "2014-04-18" */
function dayOf(date: Date): string {
  return date.toISOString().slice(0, 10);
}

/** By the person's own clock, which may be a day ahead of UTC or behind it. */
function today(): string {
  const now = new Date();
  return dayOf(new Date(Date.UTC(now.getFullYear(), now.getMonth(), now.getDate())));
}
