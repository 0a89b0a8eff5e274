import { createRoot } from 'react-dom/client';
import { installHost } from './platform/host';
import { PageLink } from './platform/link/page_link';
import { installSettings } from './platform/settings';

const start = JSON.parse(document.getElementById('start')?.textContent ?? '{}');
installSettings(start.settings);
installHost(new PageLink(`ws://${location.host}/_host/link`).host);

createRoot(document.getElementById('root')!).render(<div>云帆</div>);
