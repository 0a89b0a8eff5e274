import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';

/** Opens a page for everybody. */
export const go = (page: string, args?: unknown) => (): void => void navigator.push(page, args);

/** Opens a page for whoever is signed in; others are asked to sign in first. */
export const goSignedIn = (page: string, args?: unknown) => (): void => {
  if (UserSessionService.checkLogin()) void navigator.push(page, args);
};
