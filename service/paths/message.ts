/*
 * Answers an account's inbox calls from the messages kept in the shared world. Listing goes
 * through type filter, paging and record building in that order, so a page holds only messages
 * that match. The calls that mark or clear act on the whole inbox and answer with an empty object.
 */
import type { Call, Handlers } from '../call';
import { pageBelow } from '../world/paging';
import type { Message } from '../world/people/messages';
import { personRecord, postRecord, videoRecord } from './records';

const PAGE = 20;

function list({ account, params, world }: Call) {
  const types = params.ints('types');
  // An empty `types` means no filter; with types 2 and 3, a message of type 5 drops out before
  // paging.
  const mine = world.messages.of(account).filter((each) => types.length === 0 || types.includes(each.type));
  const page = pageBelow(mine, params.int('last_id'), PAGE, (each) => each.id);
  // Spreading an absent sender, video or post adds nothing, so its key is left out of `ext_info`
  // instead of being sent as null.
  const record = ({ id, type, text, time, read, from, video, post }: Message) => ({
    id,
    type,
    message: text,
    add_time: time,
    read,
    user_id: account.id,
    ext_info: {
      ...(from && { user: personRecord(world, from, account) }),
      ...(video && { video: videoRecord(world, video, account) }),
      ...(post && { post: postRecord(world, post, account) }),
    },
  });
  return { list: page.rows.map(record), last_id: page.last_id };
}

export const message: Handlers = {
  '/message/not_read': ({ account, world }) => ({
    count: world.messages.of(account).filter((each) => !each.read).length,
    chat_not_read: world.tickets.unreadOf(account),
  }),
  '/message/list': list,
  '/message/read_all': ({ account, world }) => {
    world.messages.readAll(account);
    return {};
  },
  '/message/clear_all': ({ account, world }) => {
    world.messages.clear(account);
    return {};
  },
};
