/*
 * Starts the client in the browser: error handling first, then the start data out of the page, the
 * settings, the link to the host and the phone, and last the bootstrap, which draws through
 * `show`.
 */
import '@/core/theme/base.css';
import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { LogService } from '@/core/utils/log_service';
import { PhoneFrame } from '@/phone/phone_frame';
import { startPhone } from '@/phone/start_phone';
import { TakenAway } from '@/phone/taken_away';
import { AppBootstrap } from './app/app_bootstrap';
import { AppErrorHandler } from './app/app_error_handler';
import { installHost } from './platform/host';
import { PageLink } from './platform/link/page_link';
import { installSettings } from './platform/settings';

const launchedAt = Date.now();
AppErrorHandler.configure();

const start = JSON.parse(document.getElementById('start')?.textContent ?? '{}');
LogService.instance.tellsAll = import.meta.env.DEV || start.test === true;
installSettings(start.settings);
/**
 * Never set back: from then on `show` draws nothing, so a late view can't replace `TakenAway`.
 */
let isTaken = false;
/**
 * The callback uses `root`, a `const` declared further down, so it must not run before that line
 * has.
 */
const link = new PageLink(`ws://${location.host}/_host/link?opened=${launchedAt}`, () => {
  isTaken = true;
  root.render(<TakenAway />);
});
installHost(link.host);
const phone = startPhone(start);

const root = createRoot(document.getElementById('root')!, {
  onCaughtError: AppErrorHandler.reportView,
  onUncaughtError: AppErrorHandler.reportView,
});
const show = (view: ReactNode) => {
  if (!isTaken) root.render(<PhoneFrame phone={phone}>{view}</PhoneFrame>);
};
void new AppBootstrap(launchedAt, show).start();
