import type { Handlers } from '../call';

export const video: Handlers = {
  '/video/list': () => ({ list: [] }),
};
