import '@/core/theme/base.css';
import { createRoot } from 'react-dom/client';
import { AppBootstrap } from './app/app_bootstrap';
import { AppErrorHandler } from './app/app_error_handler';
import { installHost } from './platform/host';
import { PageLink } from './platform/link/page_link';
import { PhoneFrame } from './platform/page/frame/phone_frame';
import { startPhone } from './platform/page/start_phone';
import { installSettings } from './platform/settings';

const launchedAt = Date.now();
AppErrorHandler.configure();

const start = JSON.parse(document.getElementById('start')?.textContent ?? '{}');
installSettings(start.settings);
installHost(new PageLink(`ws://${location.host}/_host/link`).host);
const phone = startPhone(start);

const root = createRoot(document.getElementById('root')!, {
  onCaughtError: AppErrorHandler.reportView,
  onUncaughtError: AppErrorHandler.reportView,
});
void new AppBootstrap(launchedAt, (view) => root.render(<PhoneFrame phone={phone}>{view}</PhoneFrame>)).start();
