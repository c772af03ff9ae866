import { createElement } from 'react';
import { createRoot } from 'react-dom/client';
import './app.css';
import { VuvuDidodiDur } from './app';
import { createAppRouter } from './app_router';
import { showFocusedField } from './core/navigation/show_focused_field';
import { AppLogger } from './core/utils/logger';
import { startTheme } from './design_system/theme/start_theme';
import { PrivacyCover } from './features/unlock/domain/privacy_cover';
import { showHostLoss } from './host_loss';
import { showNotice } from './notice';
import { connectHost } from './platform/connect_host';
import { createPageDevice } from './platform/page_device';
import { writeViewMetrics } from './platform/view_metrics/write_view_metrics';
import { refuseDrops } from './refuse_drops';
import { startUp } from './start_up';
import { whenIdle } from './toolkit/when_idle';

addEventListener('error', ({ error }) => AppLogger.e('Uncaught error', error));
addEventListener('unhandledrejection', ({ reason }) => AppLogger.e('Uncaught rejection', reason));

refuseDrops();
startTheme();
void run();

/** Not awaited here: code that is loaded late imports this file's, and would wait for ever until its end. */
async function run(): Promise<void> {
  const link = await connectHost(showHostLoss);
  try {
    const device = await createPageDevice(link);
    const { viewMetrics } = device;
    writeViewMetrics(viewMetrics.value);
    viewMetrics.addListener(() => {
      writeViewMetrics(viewMetrics.value);
      showFocusedField();
    });
    const finish = await startUp(device);
    const container = document.getElementById('app');
    if (!container) {
      throw new Error('The page has no #app');
    }
    createRoot(container, {
      onUncaughtError: (error) => stop('The wallet has to start again', error),
    }).render(
      createElement(VuvuDidodiDur, { router: createAppRouter([PrivacyCover.instance.routeObserver]) }),
    );
    whenIdle(() => void finish());
  } catch (error) {
    stop('The wallet could not start', error);
  }
}

/** A new start is the only way on: nothing of the app is there any more. */
function stop(title: string, error: unknown): void {
  AppLogger.e(title, error);
  showNotice({
    title,
    message: String(error),
    action: { label: 'Start again', onPressed: () => location.reload() },
  });
}
