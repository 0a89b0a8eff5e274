import { anyText, type RecordOf, record, text, whole } from '../parse';

/** Also as a text; its fraction falls away like that of the other figures. */
const wholeText = (value: unknown): number => Math.trunc(Number(anyText(value))) || 0;

/** The agent's own figures; earnings in fen. */
export const Recommend = record({
  recommend_level: whole, // 0 to 5
  today_total: whole,
  yesterday_total: whole,
  all_total: wholeText,
  recommend_total: whole, // people referred directly
  recommend_vip_total: whole, // those who became paying members
  recommend_0_total: whole, // those at each agent level
  recommend_1_total: whole,
  recommend_2_total: whole,
  recommend_3_total: whole,
  recommend_4_total: whole,
  recommend_5_total: whole,
});
export type Recommend = RecordOf<typeof Recommend>;

/** A person whom the agent referred; times in ms. */
export const RecommendDetail = record({ id: whole, register_time: whole, username: text, vip_time: whole });
export type RecommendDetail = RecordOf<typeof RecommendDetail>;

export interface RecommendLevel {
  readonly name: string;
  /** The rate as it is shown, "40%". */
  readonly rebate: string;
  readonly level: number;
}

export const recommendLevels: readonly RecommendLevel[] = [
  { level: 0, name: '普通代理', rebate: '40%' },
  { level: 1, name: '青铜代理', rebate: '46%' },
  { level: 2, name: '白银代理', rebate: '52%' },
  { level: 3, name: '黄金代理', rebate: '58%' },
  { level: 4, name: '铂金代理', rebate: '64%' },
  { level: 5, name: '钻石代理', rebate: '70%' },
];
