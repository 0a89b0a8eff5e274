/*
 * Turns a viewer's access and the plans on sale into the words of the access card and of the
 * purchase dialog. Nothing is kept or changed; the same input gives the same choice of texts. Both
 * functions take their plan from offeredPlan and have wording ready for when there is none. The
 * card mixes texts picked by a state number with others chosen by conditions, whose order decides
 * which one wins.
 */
import { FormatUtils } from '@/core/utils/format_utils';
import { type AIAccessInfo, type AIMonthCardPlan, offeredPlan } from '@/domain/models/companion';
import { price } from '@/shared/money/money';

interface CardTexts {
  badge: string;
  title: string;
  price: string;
  hint: string;
  subtitle: string;
  pill: string;
  primary: string;
  secondary: string | undefined;
}

const day = 86_400;
const hour = 3_600;

/** "3天", "5小时", "1分钟": the largest unit alone. */
export function remainingText(seconds: number): string {
  if (seconds <= 0) return '0分钟';
  // The day comes before the hour because 90,000 seconds pass both tests; they give "1天", and the
  // rest is dropped.
  if (seconds >= day) return `${Math.floor(seconds / day)}天`;
  if (seconds >= hour) return `${Math.floor(seconds / hour)}小时`;
  // Anything under a minute is lifted to one: 30 seconds floor to 0 and read as "1分钟".
  return `${Math.max(1, Math.floor(seconds / 60))}分钟`;
}

/** What the access card says. */
export function accessTexts(access: AIAccessInfo, plans: readonly AIMonthCardPlan[]): CardTexts {
  const { has_access, access_type, can_start_trial, trial_hours, expire_time, remaining_seconds } = access;
  const plan = offeredPlan(plans);
  // Access with an expire_time of 0 has no end to show, so subtitle and pill fall through to the
  // trial or plan wording.
  const ends = has_access && expire_time > 0;
  const isTrial = has_access && access_type === 'free_trial';
  // 0 is a month card, 1 a running trial, 2 a trial that can be started, 3 everything else. Access
  // of another type lands in 2 or 3 despite has_access.
  const state = has_access && access_type === 'month_card' ? 0 : isTrial ? 1 : can_start_trial ? 2 : 3;
  // The four texts must be passed in the order of those states.
  const of = (...texts: [string, string, string, string]) => texts[state]!;
  // Subtitle and pill test the end, the trial and the plan in the same order, so they speak of the
  // same thing. A running trial shows its hours as the price even when a plan is offered.
  return {
    badge: of('PREMIUM PASS', 'FREE TRIAL', 'NEW USER OFFER', 'MONTH CARD'),
    title: of('AI 女友畅聊会员', 'AI 女友限时体验中', 'AI 女友专属体验卡', 'AI 女友月卡'),
    price: isTrial ? `${trial_hours}H` : plan ? `¥${price(plan.price)}` : has_access ? '权益中' : '月卡',
    hint: of('沉浸式专属陪伴', '试用有效期内可无限畅聊', '先体验，再决定是否开通', '解锁全部 AI 女友聊天能力'),
    subtitle: ends
      ? `有效期至 ${FormatUtils.formatDate(expire_time)}`
      : can_start_trial
        ? `首次可开启 ${trial_hours} 小时免费聊天体验`
        : plan
          ? `${plan.days} 天无限畅聊权益，余额支付即时生效`
          : '余额支付，开通后即可继续聊天',
    pill: ends
      ? `剩余 ${remainingText(remaining_seconds)}`
      : can_start_trial
        ? '一键开启试用'
        : plan
          ? `${plan.days} 天权益`
          : '暂时没有方案',
    primary: has_access ? '立即聊天' : can_start_trial ? '开启免费试用' : '立即开通',
    secondary: isTrial ? '立即购买' : has_access ? undefined : '前往充值',
  };
}

/** What the dialog says that offers the trial, or the month card to whoever has used it. */
export function dialogTexts({ can_start_trial, trial_hours }: AIAccessInfo, plans: readonly AIMonthCardPlan[]) {
  // Comes first, so the trial is offered whatever plans there are.
  if (can_start_trial)
    return {
      title: 'AI女友体验卡',
      line: 'FREE TRIAL PASS',
      corner: '新人专享',
      badge: 'LIMITED EXPERIENCE',
      price: '免费',
      under: `开启 ${trial_hours} 小时免费试用`,
      content: '先体验，再决定是否开通',
      payment: '免费开启',
      tag: '无需扣费',
      message: `新用户专享 ${trial_hours} 小时沉浸式聊天体验`,
      button: '开启试用',
    };
  // Without a plan the price reads "¥--" and general phrases fill in. A plan with an empty
  // description gets a message made from its days.
  const plan = offeredPlan(plans);
  return {
    title: 'AI女友月卡',
    line: 'PREMIUM CHAT PASS',
    corner: '钱包余额开通',
    badge: 'MONTH CARD ACCESS',
    price: `¥${plan ? price(plan.price) : '--'}`,
    under: '使用钱包余额支付',
    content: plan ? `${plan.days} 天权益` : '即时生效',
    payment: '钱包余额',
    tag: '即时到账',
    message: plan ? plan.description || `${plan.days} 天 AI 女友专属陪伴权益` : '月卡开通后即可无限畅聊',
    button: '立即购买',
  };
}
