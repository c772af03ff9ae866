import { createElement } from 'react';
import { createRoot } from 'react-dom/client';
import './app.css';
import { VuvuDidodiDur } from './app';
import { createAppRouter } from './app_router';
import { AppLogger } from './core/utils/logger';
import { showHostLoss } from './host_loss';
import { showNotice } from './notice';
import { connectHost } from './platform/connect_host';
import { createPageDevice } from './platform/page_device';
import { writeViewMetrics } from './platform/view_metrics/write_view_metrics';
import { startUp } from './start_up';

addEventListener('error', ({ error }) => AppLogger.e('Uncaught error', error));
addEventListener('unhandledrejection', ({ reason }) => AppLogger.e('Uncaught rejection', reason));

const link = await connectHost(showHostLoss);
try {
  const device = await createPageDevice(link);
  writeViewMetrics(device.viewMetrics.value);
  device.viewMetrics.onChange((value) => writeViewMetrics(value));
  await startUp(device);
  const container = document.getElementById('app');
  if (!container) {
    throw new Error('The page has no #app');
  }
  createRoot(container).render(createElement(VuvuDidodiDur, { router: createAppRouter() }));
} catch (error) {
  AppLogger.e('Start-up failed', error);
  showNotice({
    title: 'The wallet could not start',
    message: String(error),
    action: { label: 'Try again', onPressed: () => location.reload() },
  });
}
