import type { Transition } from '@/core/router/navigator';
import { isObject } from '@/domain/parse';
import { SplashPage } from '@/features/splash/splash_page';
import type { PageFetch } from './route_table';

/** Pages that come in another way than from the right. */
export const transitions: Readonly<Record<string, Transition>> = {
  '/search': 'fade',
  '/community/search': 'fade',
  '/upload/selectvideo': 'slide_up',
  '/login': 'slide_up',
  '/login_password': 'slide_up',
  '/forgot_password': 'slide_up',
  '/thread_edit': 'slide_up',
};

/** Pages that want something else than what they were opened with. */
export const argumentsOf: Readonly<Record<string, (given: unknown) => unknown>> = {
  '/my/playrecord': (given) => isObject(given) && given.media === 'aiDrama',
};

const index = () => import('@/features/home/index_page').then((code) => code.IndexPage);

/** What every start shows. */
export const startPages: Readonly<Record<string, PageFetch>> = {
  '/': async () => SplashPage,
  '/ad': () => import('@/features/splash/ad_page').then((code) => code.AdPage),
  '/index': index,
  '/index2': index,
  LongVideoPage: () => import('@/features/long_video/home/long_video_page').then((code) => code.LongVideoPage),
};
