import '@/core/theme/base.css';
import { createRoot } from 'react-dom/client';
import { KxApp } from './app/kx_app';
import { AppRouter } from './core/router/app_router';
import { navigator } from './core/router/navigator';
import { applyTheme } from './core/theme/apply_theme';
import { installHost } from './platform/host';
import { PageLink } from './platform/link/page_link';
import { PhoneFrame } from './platform/page/frame/phone_frame';
import { startPhone } from './platform/page/start_phone';
import { installSettings } from './platform/settings';

const start = JSON.parse(document.getElementById('start')?.textContent ?? '{}');
installSettings(start.settings);
installHost(new PageLink(`ws://${location.host}/_host/link`).host);
const phone = startPhone(start);
AppRouter.install();
applyTheme();
void navigator.push('/');

createRoot(document.getElementById('root')!).render(
  <PhoneFrame phone={phone}>
    <KxApp />
  </PhoneFrame>,
);
