import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { useEffect } from 'react';
import { SessionStore } from '@/core/globals/session_store';
import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { WebPageController } from '@/kit/web/web_page_controller';
import { openWindow, WebPage } from '@/kit/web/web_view_in_page';
import { Scaffold } from '@/kit/widgets/scaffold';
import { EmptyView } from '@/kit/widgets/status_view';
import { settings } from '@/platform/settings';

const title = '我的客服';
const isWeb = (url: string) => /^https?:/i.test(url);

/** What leaves for the site is encrypted, or stays on this machine. */
const isSafe = (url: string): boolean =>
  URL.canParse(url) &&
  (new URL(url).protocol === 'https:' || ['localhost', '127.0.0.1', '[::1]'].includes(new URL(url).hostname));

/** The account's guid would sign the site in as this person: it gets a name made for it alone. */
const visitorId = (): string =>
  bytesToHex(sha256(utf8ToBytes(`customer-service ${SessionStore.localData.user_guid}`))).slice(0, 32);

function chatAddress(): string {
  const name = BlocObj.user.currentUser?.username ?? '未知用户';
  return `${settings().customerService}&visitor_id=${visitorId()}&visitor_name=${encodeURIComponent(name)}`;
}

/** Links to anything but web pages go nowhere. */
class ChatSite extends WebPageController {
  protected override mayGoTo(url: string): boolean {
    return isWeb(url) || url.startsWith('about:');
  }
}

/** The outside chat site of customer service. */
export function WebCustomerPage() {
  const isLogin = useStore(BlocObj.user, (state) => state.isLogin);
  if (isLogin) return <Chat />;
  return (
    <Scaffold title={title}>
      <EmptyView text="登录后联系在线客服" action={{ text: '登录', run: () => void navigator.push('/login') }} />
    </Scaffold>
  );
}

function Chat() {
  const page = useOwned(() => new ChatSite(undefined, openWindow));
  useEffect(() => {
    const address = chatAddress();
    page.load(isSafe(address) ? address : '');
  }, [page]);
  return <WebPage page={page} title={title} />;
}
