/*
 * Maps the start routes to their pages and sets the entrance of some routes to a fade or a slide
 * from below. The splash page is imported statically, so '/' resolves without a fetch, while the
 * other pages come through a dynamic import when their entry is called.
 */
import type { Transition } from '@/core/router/navigator';
import type { RouteName } from '@/core/router/routes';
import { SplashPage } from '@/features/splash/splash_page';
import type { PageFetch, PageTable } from './route_table';

/** Pages that come in another way than from the right. */
export const transitions: { readonly [Name in RouteName]?: Transition } = {
  '/search': 'fade',
  '/community/search': 'fade',
  '/upload/selectvideo': 'slide_up',
  '/login': 'slide_up',
  '/login_password': 'slide_up',
  '/forgot_password': 'slide_up',
  '/thread_edit': 'slide_up',
};

/**
 * '/index' and '/index2' share this function and so give the same component; a repeated `import()`
 * resolves to the module already loaded.
 */
const index = () => import('@/features/home/index_page').then((code) => code.IndexPage);

export type StartRoute = '/' | '/ad' | '/index' | '/index2';

/** What every start shows. */
export const startPages: PageTable<StartRoute> & { LongVideoPage: PageFetch } = {
  '/': async () => SplashPage,
  '/ad': () => import('@/features/splash/ad_page').then((code) => code.AdPage),
  '/index': index,
  '/index2': index,
  LongVideoPage: () => import('@/features/long_video/home/long_video_page').then((code) => code.LongVideoPage),
};
