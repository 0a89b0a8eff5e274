import { NavigatorView } from '@/core/router/navigator_view';
import { Toasts } from '@/shared/toast/toasts';

/** The client's root view: the pages, and the toasts over them. */
export const KxApp = () => (
  <>
    <NavigatorView />
    <Toasts />
  </>
);
