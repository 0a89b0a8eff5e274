import { Application } from '../foundation/event_bus';
import { BottomNavTo } from '../foundation/events';
import { UserSessionService } from '../services/user_session_service';
import { Tab } from './home_tabs';
import { navigator } from './navigator';
import type { Given, PlainRoute, RouteName } from './routes';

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

/** Back to a page that is open already, or on to a new one. */
export const goOrReturn = (page: PlainRoute) => (): void => {
  if (navigator.stack.some(({ name }) => name === page)) navigator.popUntil(({ name }) => name === page);
  else void navigator.push(page);
};

/** Back to the home, where there is something to watch; after a start that failed there is none yet. */
export function goDiscover(): void {
  if (navigator.stack.some(({ name }) => name.startsWith('/index'))) navigator.popUntil(() => false);
  else navigator.reset('/');
  Application.eventBus.fire(new BottomNavTo(Tab.longVideo));
}
