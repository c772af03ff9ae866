import { createElement } from 'react';
import { createRoot } from 'react-dom/client';
import { VuvuDidodiDur } from './app';
import { connectHost } from './platform/connect_host';

const link = await connectHost((reason) => console.warn(reason));
const { version } = await link.services.packageInfo.read();
const container = document.getElementById('app');
if (!container) {
  throw new Error('index.html has no #app');
}
createRoot(container).render(createElement(VuvuDidodiDur, { version }));
