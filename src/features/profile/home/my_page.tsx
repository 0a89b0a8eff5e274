/*
 * Lays out the profile tab as a column of cards in a pull-to-refresh list, and starts two things
 * by itself: a refresh when the page comes into view, and the request to bind a phone number. Who
 * is signed in comes from the app-wide user store, while the avatar counter and the phone flag
 * come from the page's own controller. Pulling the list and coming into view end in the same
 * refresh of that controller.
 */
import { ArrowLeftRight, Banknote, Crown, HandCoins } from 'lucide-react';
import { useEffect } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { go, goSignedIn } from '@/core/router/go';
import { navigator } from '@/core/router/navigator';
import { useEntry, useVisibilityNotifier } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore, useValue } from '@/core/state/use_store';
import { useWatched } from '@/core/state/watched';
import { FadeInWidget, SlideInWidget } from '@/kit/animation/entrance';
import { RefreshList } from '@/kit/paged/refresh_list';
import { Later } from '@/kit/widgets/later';
import { BindPhoneDialog } from '@/shared/account/bind_phone_dialog';
import { type Shortcut, ShortcutsCard } from '@/shared/cards/shortcuts_card';
import { ProfileAgentBanner } from './agent_banner';
import { ProfileBalanceCard } from './balance_card';
import styles from './my_page.module.css';
import { ProfilePageController } from './my_page_controller';
import { ProfileAdBanner, ProfileToolsCard } from './tools_card';
import { ProfileTopBar } from './top_bar';
import { ProfileUserInfoCard } from './user_info_card';

/**
 * The handlers are built once, when the module loads. Membership opens for anybody; the three
 * pages that deal with money go through the signed-in variant.
 */
const moneyPages: readonly Shortcut[] = [
  { label: '购买会员', icon: Crown, hue: '#e29a00', run: go('/my/vip') },
  { label: '钱包充值', icon: Banknote, hue: '#12a37f', run: goSignedIn('/my/recharge') },
  { label: '收益提现', icon: HandCoins, hue: '#2e86e6', run: goSignedIn('/my/newcashpage') },
  { label: '游戏转换', icon: ArrowLeftRight, hue: '#9160e0', run: goSignedIn('/my/moneyconvert') },
];

/** Milliseconds in which the page comes up; what asks something lets it be seen first. */
const untilDrawn = 900;

/** The tab "我的"; also a page of its own. */
export function MyPage() {
  const controller = usePageController(() => new ProfilePageController());
  // Inside the tabs the entry has another name, so the back button shows just when the page was
  // opened under its own route.
  const isOwnPage = useEntry().name === '/my';
  const isVisible = useValue(useVisibilityNotifier());
  const { user, isLogin } = useStore(BlocObj.user, (state) => state);
  const { asksForPhone, avatars } = useStore(controller);

  // What others did shows here first, such as a follow, a sale or a review: it asks whenever it is seen.
  useEffect(() => {
    // A failed refresh is dropped here, since nobody asked for it and the cards can go on showing
    // what the store holds. Without the catch it would surface as an unhandled rejection.
    if (isVisible) void controller.refresh().catch(() => {});
  }, [controller, isVisible]);
  useEffect(() => {
    // Whoever has just been signed out has no account to bind it to.
    if (!asksForPhone || !isVisible || !isLogin) return;
    // Leaving the tab after 400 ms clears this timer but leaves the flag raised, so the next visit
    // waits the full 900 ms again and then asks.
    const timer = setTimeout(() => {
      // Lowered before the dialog opens; a flag still raised would start the timer again the next
      // time the page is seen.
      controller.set({ asksForPhone: false });
      void BindPhoneDialog.show();
    }, untilDrawn);
    return () => clearTimeout(timer);
  }, [controller, asksForPhone, isVisible, isLogin]);

  // Takes away the balance, the money shortcuts and the agent banner; the user card, the tools and
  // the ad slot stay.
  const isReduced = useWatched(ServerConfig, ({ verifyingMode }) => verifyingMode);
  // The avatar counter is the key of the user card: when it goes from 0 to 1, React throws the
  // card away and mounts a new one, even if the user object is the same.
  return (
    <div className={styles.page}>
      <RefreshList trigger={80} onRefresh={controller.onRefresh}>
        <div className={styles.sections}>
          <FadeInWidget>
            <ProfileTopBar hasBack={isOwnPage} />
          </FadeInWidget>
          <SlideInWidget.fromBottom delay={100}>
            <ProfileUserInfoCard key={avatars} user={user} isLogin={isLogin} />
          </SlideInWidget.fromBottom>
          {!isReduced && (
            <SlideInWidget.fromBottom delay={150}>
              <ProfileBalanceCard balance={isLogin ? user?.balance : undefined} />
            </SlideInWidget.fromBottom>
          )}
          <Later>
            {!isReduced && (
              <>
                <SlideInWidget.fromBottom delay={200}>
                  <ShortcutsCard shortcuts={moneyPages} />
                </SlideInWidget.fromBottom>
                <FadeInWidget delay={250}>
                  <ProfileAgentBanner />
                </FadeInWidget>
              </>
            )}
            <Later>
              <SlideInWidget.fromBottom delay={300}>
                <ProfileToolsCard
                  onTitleTap={() => {
                    if (controller.handleModeTap()) void navigator.push('/my/mode');
                  }}
                />
              </SlideInWidget.fromBottom>
              <FadeInWidget delay={350}>
                <ProfileAdBanner />
              </FadeInWidget>
            </Later>
          </Later>
        </div>
      </RefreshList>
    </div>
  );
}
