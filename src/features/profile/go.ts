import { Application } from '@/core/foundation/event_bus';
import { BottomNavTo } from '@/core/foundation/events';
import { Tab } from '@/core/router/home_tabs';
import { navigator } from '@/core/router/navigator';
import type { Given, RouteName } from '@/core/router/routes';
import { UserSessionService } from '@/core/services/user_session_service';

/** Opens a page for everybody. */
export const go =
  <Name extends RouteName>(page: Name, ...args: Given<Name>) =>
  (): void =>
    void navigator.push(page, ...args);

/** Opens a page for whoever is signed in; others are asked to sign in first. */
export const goSignedIn =
  <Name extends RouteName>(page: Name, ...args: Given<Name>) =>
  (): void => {
    if (UserSessionService.checkLogin()) void navigator.push(page, ...args);
  };

/** Back to the home, where there is something to watch. */
export function goDiscover(): void {
  navigator.popUntil(() => false);
  Application.eventBus.fire(new BottomNavTo(Tab.longVideo));
}
