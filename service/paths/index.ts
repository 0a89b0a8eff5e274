import type { Handlers } from '../call';
import { money } from './money';
import { startUp } from './start_up';
import { user } from './user';
import { video } from './video';

/** Every encrypted path that this service answers. */
export const handlers: Handlers = Object.assign(Object.create(null), startUp, user, video, money);
