import { AppRouter } from '@/app/router/app_router';
import { navigator } from '@/core/router/navigator';

/** Every route opens, with nothing on its page: for tests of what leads where. */
export function installBlankPages(of = navigator): void {
  AppRouter.install();
  of.routes = {
    ...navigator.routes,
    page: (name, args) => ({ kind: 'page', name, args, view: () => null }),
  };
}
