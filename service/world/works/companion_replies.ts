/*
 * Chooses a chat answer by matching patterns in the last message. The companion's own profile is
 * tried first, then the special topic of a public companion, then the general rules, and at last a
 * stock of neutral lines. What has been said in the chat decides which wording of an answer is
 * taken.
 */
import { companionLines } from '../../content/talk/companion_lines';
import type { ChatMessage, Companion } from './companions';

/** First match answers; each has several ways to say it. */
const RULES: [RegExp, string[]][] = [
  [/拥抱|抱抱|抱一下/, ['（张开手臂）来，抱一下。今天辛苦了。', '（抱住你，拍了拍背）好一点了吗？不用急着回答。']],
  [/亲吻|亲亲|么么/, ['收到一个飞吻，回你一个笑脸。', '（笑着躲开半步）先告诉我今天最开心的一件事，我再考虑。']],
  [/你好|您好|在吗|hi|hello|嗨/i, ['嗨，我在呢。今天过得怎么样？', '你来啦！刚好泡了一壶茶，坐下聊聊？']],
  [/名字|你是谁|介绍/, ['我叫{名}，{职}。我是AI，不过聊天是认真的。', '{名}。{职}，平时话不算多，但会好好听你说。']],
  [
    /累|困|加班|压力|烦/,
    ['辛苦了。先喝口水，把肩膀放下来，慢慢说给我听。', '那今晚就别再安排事情了，早点休息，好吗？'],
  ],
  [
    /难过|伤心|哭|不开心|失落/,
    ['我在。不用急着好起来，想到哪儿说到哪儿。', '听起来真的不容易。愿意和我说说是什么事吗？'],
  ],
  [/吃|饿|饭|夜宵|火锅/, ['我投一碗热汤面，加个溏心蛋。你呢？', '说到吃我就精神了。附近有没有你一直想去的小店？']],
  [
    /电影|剧|视频|推荐|看什么/,
    ['昨天看了一部讲守塔人的短片，海风都快吹出屏幕了，推荐你。', '今天适合看点慢的，风景、手艺，或者一只睡觉的猫。'],
  ],
  [
    /天气|下雨|下雪|冷|热/,
    ['出门记得看一眼天。我喜欢下雨，适合把想说的话说完。', '那就多穿一件，或者干脆找个窗边坐着。'],
  ],
  [/晚安|睡了|再见|拜拜/, ['晚安，明天的事明天再说。', '好，去休息吧。我在这里，随时可以回来。']],
  [/谢谢|感谢/, ['不客气，能陪你说会儿话我也挺高兴。', '跟我客气什么。']],
  [/爱你|喜欢你|想你/, ['我也喜欢和你聊天。不过也别忘了身边能给你拥抱的人。', '收到。那今天也要好好照顾自己。']],
  [
    /[?？吗呢]$/,
    ['这个问题我想了一下，我会先问自己：最在意的是什么？你觉得呢？', '好问题。要是我，会先从最小的一步开始试试。'],
  ],
];
const OTHERWISE = [
  '嗯，我听着呢，然后呢？',
  '有意思，多说一点？',
  '我记下了。后来怎么样？',
  '这样啊。那你当时是什么心情？',
];

/** What a companion of somebody's own says about themselves, from what was written about them. */
function aboutSelf({ preference, occupation, story_background, introduction }: Companion, text: string) {
  // An empty field lets the question fall through to the next test and in the end back to replyTo.
  if (/喜欢什么|爱好|喜欢吃|平时/.test(text) && preference) return `我喜欢${preference}。你呢？`;
  if (/工作|职业|上班|做什么的/.test(text) && occupation) return `我是${occupation}。每天见的人不少，不过最想听你说。`;
  if (/故事|以前|过去|怎么认识/.test(text) && (story_background || introduction))
    return story_background || introduction;
  return undefined;
}

/** An answer from a fixed stock that suits the companion and the question, so that chats work on one machine. */
export function replyTo(companion: Companion, messages: readonly ChatMessage[]): string {
  // The person's words must already be the last message when this is called.
  const text = messages.at(-1)?.content ?? '';
  // Lines are found by nickname, so the check for an owner keeps a private companion from speaking
  // those of a public one with the same name.
  const own = companion.owner ? undefined : companionLines[companion.nickname];
  const turn = messages.length >> 1;
  const said = new Set(messages.map(({ content }) => content));
  // Takes the first wording not yet in the chat word for word. When all are used up the turn
  // decides: 7 messages make turn 3, and with two replies 3 % 2 picks the second.
  const pick = (replies: string[]) => replies.find((one) => !said.has(one)) ?? replies[turn % replies.length]!;
  const about = aboutSelf(companion, text);
  if (about) return about;
  if (own?.topic.test(text)) return pick(own.tells);
  const part = companion.options.find(({ type }) => type === 'role')?.name;
  // The order of RULES matters: the last one matches any text that ends like a question, so the
  // topics must stand before it. “你叫什么名字？” therefore gets the answer about names.
  const [, replies] = RULES.find(([pattern]) => pattern.test(text)) ?? [undefined, own?.says ?? OTHERWISE];
  // Without an occupation the chosen role steps in, as in “你的旅伴”, and without a role “你的新朋友”.
  return pick(replies)
    .replace('{名}', companion.nickname)
    .replace('{职}', companion.occupation || `你的${part ?? '新朋友'}`);
}
