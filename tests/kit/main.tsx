/*
 * Starts the kit in place of the client: it reads the start data from the document, installs
 * settings and host, sets the server configuration and draws the navigator within the phone's
 * frame. The page named in the address is opened before the first drawing and again whenever the
 * hash changes.
 */
import '@/core/theme/base.css';
import { createRoot } from 'react-dom/client';
import { PictureLoader } from '@/core/foundation/picture_loader';
import { ServerConfig } from '@/core/globals/server_config';
import { navigator } from '@/core/router/navigator';
import { NavigatorView } from '@/core/router/navigator_view';
import { AppConfig } from '@/domain/models/app_config';
import { Toasts } from '@/kit/toast/toasts';
import { PhoneFrame } from '@/phone/phone_frame';
import { startPhone } from '@/phone/start_phone';
import { installHost } from '@/platform/host';
import { PageLink } from '@/platform/link/page_link';
import { installSettings } from '@/platform/settings';
import { Contents, pages } from './pages/contents';

const start = JSON.parse(document.getElementById('start')!.textContent!);
installSettings(start.settings);
installHost(new PageLink(`ws://${location.host}/_host/link`).host);
ServerConfig.appConfig = { ...AppConfig.empty, res_server: `${start.settings.discovery.direct}/` };

const phone = startPhone(start);
phone.onMemoryPressure(PictureLoader.releaseMemory);
// Read once at the start; a later hash change opens another page but leaves the theme.
document.documentElement.dataset.theme = location.hash.includes('dark') ? 'dark' : 'light';

// "#pictures" opens that page; "#pictures,dark" in the dark theme.
navigator.routes = {
  ...navigator.routes,
  // A name that is not in the table keeps its name in the entry but shows the contents.
  page(name, args) {
    const View = pages[name];
    return { kind: 'page', name, args, view: () => (View ? <View /> : <Contents />) };
  },
};
const open = () => {
  navigator.open(navigator.routes.page(location.hash.slice(1).split(',')[0] || 'contents', undefined));
  // The new page is opened first and those beneath it are closed after, so one entry remains.
  // slice gives a copy, which closing cannot alter during the loop.
  for (const entry of navigator.stack.slice(0, -1)) entry.close();
};
window.addEventListener('hashchange', open);
open();

createRoot(document.getElementById('root')!).render(
  <PhoneFrame phone={phone}>
    <div style={{ position: 'absolute', inset: 0 }}>
      <NavigatorView />
      <Toasts />
    </div>
  </PhoneFrame>,
);
