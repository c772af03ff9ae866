/*
 * Starts the gallery as a page of its own, with a fake in place of the device.
 */
import { createRoot } from 'react-dom/client';
import { type Device, deviceToken } from '#/platform/device';
import { FakeViewMetrics } from '#/platform/view_metrics/fake_view_metrics';
import { writeViewMetrics } from '#/platform/view_metrics/write_view_metrics';
import { sl } from '#/toolkit/locator';
import '../theme/theme.css';
import { startTheme } from '../theme/start_theme';
import { Gallery } from './gallery';

startTheme();
const viewMetrics = new FakeViewMetrics();
writeViewMetrics(viewMetrics.value);
// Registered before the first render, for components that look the device up. It has nothing but
// `viewMetrics`: a sample can't use another part of it.
sl.registerSingleton(deviceToken, { viewMetrics } as Partial<Device> as Device);
const root = document.createElement('div');
document.body.append(root);
createRoot(root).render(<Gallery />);
