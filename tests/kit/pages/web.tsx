/*
 * Opens the kit's web page for addresses that end differently. An entry with a colon is taken as a
 * complete address; one without is appended to the resource server's base.
 */
import { useState } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { navigator } from '@/core/router/navigator';
import { Card, Row } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';

const addresses = ['help', 'nothing', 'javascript:alert(1)', 'http://127.0.0.1:9/'];

/** Opens pages that work, are missing, are forbidden and cannot be reached. */
export function Web() {
  // Read once per mount, so a later change of the configuration isn't followed until the page is
  // opened anew.
  const [base] = useState(() => ServerConfig.appConfig.res_server);
  const open = async (path: string) => {
    // Loads the web view's code on the first tap; later taps get the same module.
    const { WebViewInPage } = await import('@/kit/web/web_view_in_page');
    const args = { url: path.includes(':') ? path : base + path };
    navigator.open({ kind: 'page', name: '/web', view: () => <WebViewInPage args={args} /> });
  };
  return (
    <Scaffold title="网页">
      <Card style={{ margin: 'var(--space-12)' }}>
        {addresses.map((address) => (
          <Row key={address} title={address} onPress={() => void open(address)} />
        ))}
      </Card>
    </Scaffold>
  );
}
