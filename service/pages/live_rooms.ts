/*
 * Holds the demo live rooms and what is said in them, in memory. liveRooms gives the list for the
 * page's first drawing, and say serves both the polling and the speaking that follow. Both reach a
 * room's lines through chatOf, which creates them on first use and hands out the stored array
 * itself, so say changes it in place.
 */
import { Refusal } from '../refusal';
import type { Account } from '../world/people/account';
import type { World } from '../world/world';

interface Line {
  from: string;
  text: string;
}

interface Room {
  id: number;
  title: string;
  /**
   * The number of a person in the world; liveRooms replaces it with that person's name.
   */
  host: number;
  clip: string;
  tag: string;
  /** What the host says, in turn. */
  talk: string[];
}

const ROOMS: Room[] = [
  {
    id: 1,
    title: '陪你看海，顺便聊聊今天',
    host: 113,
    clip: 'shore',
    tag: '慢直播',
    talk: ['欢迎进来坐坐，浪声开大一点更好听。', '有人在看海的时候想通过事情吗？', '今天风不大，适合发呆。'],
  },
  {
    id: 2,
    title: '深夜面馆：现在煮第几碗了',
    host: 101,
    clip: 'ramen',
    tag: '美食',
    talk: ['水开了，下面。', '汤底熬了一下午，别急。', '你们晚饭都吃了什么？'],
  },
  {
    id: 3,
    title: '篝火旁边还有一个空位',
    host: 122,
    clip: 'campfire',
    tag: '露营',
    talk: ['坐近一点，火刚旺起来。', '等会儿烤棉花糖。', '谁会讲故事？'],
  },
  {
    id: 4,
    title: '水母不说话，你可以说',
    host: 130,
    clip: 'jellyfish',
    tag: '海洋馆',
    talk: ['它们没有心脏，也不着急。', '闭馆后的海洋馆特别安静。', '有问题就问，我值班到十点。'],
  },
  {
    id: 5,
    title: '午夜公路，一首接一首',
    host: 106,
    clip: 'night_drive',
    tag: '音乐',
    talk: ['下一首慢一点。', '车窗摇下来，风也是鼓点。', '点歌请说心情，别说歌名。'],
  },
  {
    id: 6,
    title: '放烟花的人今天不下班',
    host: 117,
    clip: 'fireworks',
    tag: '现场',
    talk: ['下一束是金色的。', '抬头！', '许愿可以发在弹幕里。'],
  },
];

const KEPT = 40;
/**
 * Keyed by world, so that two worlds don't share chats and a world that is dropped takes its chats
 * along.
 */
const chats = new WeakMap<World, Map<number, Line[]>>();

function chatOf(world: World, room: Room): Line[] {
  const all = chats.get(world) ?? new Map<number, Line[]>();
  chats.set(world, all);
  const lines = all.get(room.id) ?? [{ from: world.person(room.host).username, text: room.talk[0]! }];
  all.set(room.id, lines);
  return lines;
}

export const liveRooms = (world: World) =>
  ROOMS.map(({ host, ...room }) => ({
    ...room,
    host: world.person(host).username,
    lines: chatOf(world, ROOMS.find((each) => each.id === room.id)!),
  }));

/** Tells what was said in a room, after adding somebody's line; the host has a word for it. */
export function say(world: World, account: Account | undefined, given: Record<string, unknown>): { lines: Line[] } {
  const room = ROOMS.find((each) => each.id === given.room);
  if (!room) throw new Refusal(-1, '直播已结束');
  const lines = chatOf(world, room);
  // Without a text this is only a poll, which needs no account.
  if (given.text === undefined) return { lines };
  const text = typeof given.text === 'string' ? given.text.trim().slice(0, 60) : '';
  if (text === '') throw new Refusal(-1, '说点什么吧');
  if (!account) throw new Refusal(-1, '登录后就能发言');
  lines.push({ from: account.username, text });
  // The length already counts the line just added: the greeting and a first remark make 2, so the
  // host answers with `talk[2]`.
  lines.push({ from: world.person(room.host).username, text: room.talk[lines.length % room.talk.length]! });
  // Drops the oldest: 42 lines lose 2. Below 40 the count is negative and splice removes nothing.
  lines.splice(0, lines.length - KEPT);
  return { lines };
}
