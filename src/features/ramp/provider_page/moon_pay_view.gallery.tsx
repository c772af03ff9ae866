/*
 * Shows the frame around the provider's page in several states, one below the other, with a blank
 * white block in place of the page, and the notice about a blocked camera at the end.
 */
import { MoonPayView } from './moon_pay_view';
import { CameraBlocked } from './show_camera_blocked';

const press = () => {};
const page = <div style={{ height: '100%', background: '#fff' }} />;
/**
 * Each entry is spread after the default props, so it names only what differs: 'failed' sets
 * hasFailed and keeps isLoading false. "as const" keeps 'unreachable' a literal, as the type of
 * the failure's kind needs.
 */
const states = {
  shown: {},
  loading: { isLoading: true },
  failed: { hasFailed: true },
  'without a browser': { hasFailed: true, needsBrowser: true },
  'with a window': { popup: { page, isLoading: false, failure: null } },
  'with a window that loads': { popup: { page, isLoading: true, failure: null } },
  'with a window that fails': {
    popup: {
      page,
      isLoading: false,
      failure: { kind: 'unreachable', url: 'https://acs.bank.example/pay', code: '' },
    },
  },
} as const;

/** The frame around MoonPay's page, which itself is another browser's picture. */
export default function MoonPay() {
  return (
    <>
      {Object.entries(states).map(([title, state]) => (
        <div key={title} style={{ height: 480 }}>
          <MoonPayView
            isLoading={false}
            hasFailed={false}
            needsBrowser={false}
            page={page}
            popup={null}
            onClose={press}
            onClosePopup={press}
            onRetry={press}
            onRetryPopup={press}
            {...state}
          />
        </div>
      ))}
      <CameraBlocked onClose={press} />
    </>
  );
}
