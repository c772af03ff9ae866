/*
 * Turns the reason why the host was lost into a notice and shows it as the last one.
 */
import { type Notice, showLastNotice } from './notice';
import type { HostLoss } from './platform/connect_host';

/**
 * The Record type makes the compiler ask for a text as soon as HostLoss gets another member. Two
 * of the four have a button, and both reload the page; the others can only be solved outside this
 * window.
 */
const notices: Readonly<Record<HostLoss, Notice>> = {
  openedElsewhere: {
    title: 'Open in another window',
    message: 'The wallet goes on where you opened it last.',
    action: { label: 'Use it here', onPressed: () => location.reload() },
  },
  takenOver: {
    title: 'Open somewhere else',
    message:
      'The wallet was started with the same data in another place. To use it here, close it there and start it again.',
  },
  unreachable: {
    title: 'The wallet has stopped',
    message: 'Start it again. If it still runs, reload this window.',
    action: { label: 'Reload', onPressed: () => location.reload() },
  },
  refused: {
    title: 'This window has no access',
    message: 'Close it and start the wallet again. If a terminal shows its address, use that.',
  },
};

export function showHostLoss(loss: HostLoss): void {
  showLastNotice(notices[loss]);
}
