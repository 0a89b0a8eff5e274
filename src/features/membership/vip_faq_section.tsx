/*
 * Lists fixed questions about membership, of which at most one is open. The place of the open one
 * is the only state, and the row's class, aria-expanded and the answer itself all follow from it.
 */
import { ChevronDown, CircleQuestionMark, Lightbulb } from 'lucide-react';
import { useState } from 'react';
import { Icon } from '@/kit/widgets/icon';
import { Card } from '@/kit/widgets/rows';
import styles from './vip_page.module.css';

/**
 * The order gives the numbers Q1, Q2 and so on, and each question is its row's key, so questions
 * must differ.
 */
const questions = [
  {
    question: 'VIP会员有哪些专属权益？',
    answer: '购买VIP后，免费影片每天不限部数，可跳过片头广告，并享受高速专线、离线缓存、社区互动等多项特权服务。',
  },
  { question: 'VIP会员可以退款吗？', answer: '如需退款请联系在线客服。' },
  {
    question: '支付成功后多久生效？',
    answer: '支付成功后VIP权益立即生效。如遇网络延迟，请刷新页面或重新登录APP即可正常使用。',
  },
  {
    question: '遇到支付问题怎么办？',
    answer: '如遇支付失败或扣款未到账等问题，请截图保留支付凭证，并联系在线客服处理。',
  },
  {
    question: 'VIP会员可以叠加购买吗？',
    answer: '可以。VIP时长支持叠加购买，新购买的时长会自动累加到当前VIP到期时间之后。',
  },
];

export function VipFaqSection() {
  // -1 matches no place, so all start closed. With 0 open, a tap on place 2 sets 2 and closes 0; a
  // second tap sets -1. The answer lies inside the button, so tapping it closes it too.
  const [open, setOpen] = useState(-1);
  return (
    <Card className={styles.part}>
      <h2 className={styles.crest}>
        <Icon of={CircleQuestionMark} />
        常见问题
      </h2>
      <ul className={styles.questions}>
        {questions.map(({ question, answer }, place) => (
          <li key={question} className={place === open ? styles.open : ''}>
            <button type="button" aria-expanded={place === open} onClick={() => setOpen(place === open ? -1 : place)}>
              <span className={styles.question}>
                <span className={styles.number}>Q{place + 1}</span>
                {question}
                <Icon of={ChevronDown} size={18} />
              </span>
              {place === open && (
                <span className={styles.answer}>
                  <Icon of={Lightbulb} size={16} />
                  {answer}
                </span>
              )}
            </button>
          </li>
        ))}
      </ul>
    </Card>
  );
}
