/*
 * Serves the AI companions: browsing and collecting them, making one's own, their chat sessions,
 * and the trial or plan that gives access. The table at the end maps each path to a handler, which
 * reads the parameters, works on `world.companions` and shapes the result for the client.
 * companionRecord and sessionRecord do that shaping, turning times from milliseconds into whole
 * seconds. Long lists go out in pages: companions by the last id seen, messages by page number.
 */
import { type Call, type Handlers, Whole } from '../call';
import { Code } from '../codes';
import { Refusal } from '../refusal';
import { pageBelow, pageNumber } from '../world/paging';
import {
  CHAT_PLANS,
  type ChatMessage,
  type ChatSession,
  type Companion,
  PROFILE_KEYS,
  type Profile,
  requireAdult,
} from '../world/works/companions';
import { mark } from './records';

const PAGE = 12;
const MESSAGES = 50;
const plans = Object.freeze({ list: CHAT_PLANS });
const seconds = (time: number) => Math.floor(time / 1000);

function companionRecord({ world, account }: Call, companion: Companion) {
  // Taken out so that the spread doesn't send the owner's whole account or the inner names; they
  // return below as `user_id`, `collect_count` and the two times.
  const { owner, collected, time, ...profile } = companion;
  // Undefined if this account hasn't collected the companion. Otherwise its order goes out as
  // `collect_record_id`, the number by which the list of collected companions is paged.
  const collection = world.companions.collected(account).get(companion.id);
  return {
    ...profile,
    user_id: owner?.id ?? 0,
    is_public: mark(!owner),
    collect_count: collected,
    is_collected: collection !== undefined,
    collect_record_id: collection?.order ?? 0,
    status: 1,
    create_time: seconds(time),
    update_time: seconds(time),
    option_ids: companion.options.map((each) => each.id).join('|'),
    mode: '',
  };
}

const sessionRecord = ({ id, messages }: ChatSession) => {
  const last = messages.at(-1);
  return {
    session_id: id,
    content: last?.content ?? '',
    role: last?.role ?? '',
    create_time: last ? seconds(last.time) : 0,
  };
};

const wanted = ({ world, account, params }: Call) => world.companions.get(params.int('role_id'), account);

function plaza(call: Call) {
  const { params, world } = call;
  // Found as a part of the tags and the personality joined by a comma, so half a tag matches too,
  // while the relationship must be equal. An empty filter lets everything through.
  const tag = params.text('personality_tag');
  const relationship = params.text('relationship');
  const found = world.companions
    .plaza()
    .filter(
      (each) =>
        (tag === '' || `${each.personality_tags},${each.personality}`.includes(tag)) &&
        (relationship === '' || each.relationship === relationship),
    );
  const page = pageBelow(found, params.int('last_id'), PAGE, (each) => each.id);
  // More remains unless the page ends with the very last one found. With nothing found both sides
  // are undefined, which gives false.
  return { list: page.rows.map((each) => companionRecord(call, each)), has_more: page.rows.at(-1) !== found.at(-1) };
}

function collect(call: Call) {
  const companion = wanted(call);
  const collection = call.world.companions.collected(call.account);
  // The state after this call: the same request collects and releases, and the count moves by one
  // along with it.
  const isCollected = !collection.has(companion.id);
  if (isCollected) collection.add(companion.id);
  else collection.remove(companion.id);
  companion.collected += isCollected ? 1 : -1;
  return { is_collected: isCollected, collect_count: companion.collected };
}

function collected(call: Call) {
  const { account, params, world } = call;
  const { companions } = world;
  // Somebody's own companion may have been removed since.
  const marks = companions
    .collected(account)
    .newestFirst()
    .filter(({ key }) => companions.find(key, account));
  // `last_id` is the order of the collecting here, not a companion's id as in the plaza.
  const page = pageBelow(marks, params.int('last_id'), PAGE, (each) => each.order);
  const list = page.rows.map((each) => companionRecord(call, companions.get(each.key, account)));
  return { list, has_more: page.rows.at(-1) !== marks.at(-1) };
}

function save({ account, params, world, now }: Call) {
  const { companions } = world;
  // A positive `role_id` edits a companion of one's own; anything else makes a new one.
  const own = params.int('role_id') > 0 ? companions.own(params.int('role_id'), account) : undefined;
  const ids = params.text('option_ids').split('|').map(Number);
  // A form without choices changes nothing about those that were made.
  const options = params.has('option_ids')
    ? companions.options.filter((each) => ids.includes(each.id))
    : (own?.options ?? []);
  const profile = Object.fromEntries(PROFILE_KEYS.map((key) => [key, params.text(key).slice(0, 1000)])) as Profile;
  // Chosen options overrule typed text: the option's name is written into the profile field named
  // by its type. If two share a type, the later in the option list wins.
  if (params.has('option_ids'))
    for (const { type, name } of options) if (type !== 'role' && type !== 'personality_tag') profile[type] = name;
  // The checks come after the options, which may have filled a field, and before anything is
  // stored, so a refusal leaves an existing companion as it was.
  if (profile.nickname === '') throw new Refusal(Code.wrongParameter, '请填写角色昵称');
  if (profile.avatar === '') throw new Refusal(Code.wrongParameter, '请选择角色头像');
  requireAdult(profile);
  if (own) {
    // Must come before the assignment, which overwrites the old avatar. With the same avatar the
    // detail images stay.
    if (own.avatar !== profile.avatar) own.detail_images = [profile.avatar];
    Object.assign(own, profile, { options });
    return { role_id: own.id };
  }
  const added = companions.add({
    ...profile,
    options,
    owner: account,
    detail_images: [profile.avatar],
    collected: 0,
    time: now,
  });
  return { role_id: added.id };
}

/** The editor reads the reason of a refusal under another name. */
function saveWithReason(call: Call) {
  try {
    return save(call);
  } catch (error) {
    // Only refusals are turned into an answer; other errors go on unchanged.
    if (!(error instanceof Refusal)) throw error;
    return new Whole({ code: error.code, data: {}, error: error.message, msg: error.message });
  }
}

function sessions(call: Call) {
  const { account, params, world } = call;
  // With a companion given the list is flat, one row per session; without one it is grouped by
  // companion.
  if (params.int('role_id') > 0) {
    return { list: world.companions.sessionsOf(account, wanted(call)).map(sessionRecord) };
  }
  // The set keeps the first appearance of each companion, so the groups follow the order of the
  // sessions.
  const all = world.companions.sessionsOf(account);
  return {
    list: [...new Set(all.map((each) => each.companion))].map((companion) => ({
      role_id: companion.id,
      role_name: companion.nickname,
      role_avatar: companion.avatar,
      role_gender: companion.gender,
      role_is_public: mark(!companion.owner),
      sessions: all.filter((each) => each.companion === companion).map(sessionRecord),
    })),
  };
}

/** The newest page first; within a page the oldest message. */
function history(call: Call) {
  const { account, params, world } = call;
  const companion = wanted(call);
  const session = world.companions.session(params.text('session_id'), account, companion);
  // Copied first, because reverse works in place and would turn the stored messages around. Of 120
  // messages page 1 takes 71 to 120 and page 3 the first 20; the second reverse puts each page
  // back in reading order. Without a session the list is empty.
  const { rows } = pageNumber([...(session?.messages ?? [])].reverse(), params.int('page', 1), MESSAGES);
  const record = ({ id, role, content, time }: ChatMessage) => ({
    id,
    role,
    content,
    user_id: account.id,
    role_id: companion.id,
    session_id: session?.id ?? '',
    create_time: seconds(time),
  });
  return { list: rows.reverse().map(record) };
}

export const ai: Handlers = {
  '/ai/access_info': ({ account, world, now }) => ({
    access: world.companions.access(account, now),
    plans: CHAT_PLANS,
  }),
  '/ai/month_card_plan_list': () => plans,
  '/ai/start_trial': ({ account, world, now }) => {
    // Access is read after the change, so the answer already shows the trial; buying a plan works
    // the same way.
    world.companions.startTrial(account, now);
    return { access: world.companions.access(account, now) };
  },
  '/ai/open_month_card': ({ account, params, world, now }) => {
    world.companions.buyPlan(account, params.int('plan_id'), now);
    return { access: world.companions.access(account, now) };
  },
  '/ai/option_list': ({ world }) => ({ list: world.companions.options }),
  '/ai/role_list': (call) => ({
    list: call.world.companions.of(call.account).map((each) => companionRecord(call, each)),
  }),
  '/ai/role_plaza_list': plaza,
  '/ai/role_plaza_detail': (call) => ({ role: companionRecord(call, wanted(call)) }),
  '/ai/role_collect': collect,
  '/ai/role_collect_list': collected,
  '/ai/role_save': saveWithReason,
  '/ai/role_delete': ({ account, params, world }) => {
    // Looked up through `own`, as in save, and not through wanted, which also serves the plaza's
    // companions.
    world.companions.remove(world.companions.own(params.int('role_id'), account));
    return {};
  },
  '/ai/session_list': sessions,
  '/ai/session_delete': (call) => {
    const session = call.world.companions.session(call.params.text('session_id'), call.account, wanted(call));
    // A session that isn't found is no error, so the answer is the same either way.
    if (session) call.world.companions.removeSession(session);
    return {};
  },
  '/ai/chat_history': history,
};
