import type { Handlers } from '../call';
import { ai } from './ai';
import { aiDrama } from './ai_drama';
import { channel } from './channel';
import { community } from './community';
import { game } from './game';
import { income } from './income';
import { message } from './message';
import { order } from './order';
import { other } from './other';
import { social } from './social';
import { ticket } from './ticket';
import { uploadTasks } from './uploads';
import { user } from './user';
import { video } from './video';

export { streams } from './streams';
export { uploads } from './uploads';

const families = [
  user,
  video,
  uploadTasks,
  community,
  social,
  order,
  income,
  message,
  ai,
  aiDrama,
  game,
  channel,
  other,
  ticket,
];

/** Every encrypted path that this service answers. */
export const handlers: Handlers = Object.assign(Object.create(null), ...families);
