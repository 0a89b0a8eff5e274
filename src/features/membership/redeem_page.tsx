/*
 * Lets the viewer type or paste a code and exchange it for membership. RedeemController holds the
 * code and does the work; the page draws its state and passes on taps. Typing goes through codeIn
 * before it reaches type(), and paste() applies the same function itself, so both ways leave only
 * capital letters and digits. After a success the controller replaces this page through the entry
 * it was given.
 */
import { ClipboardPaste, Clock, Gift, Headset, Ticket } from 'lucide-react';
import { useState } from 'react';
import { useEntry } from '@/core/router/page';
import { useStore } from '@/core/state/use_store';
import { FadeInWidget, ScaleInWidget, SlideInWidget } from '@/kit/animation/entrance';
import { taking } from '@/kit/forms/edit';
import { Field } from '@/kit/forms/field';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Card, Heading } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { codeIn, RedeemController } from './redeem_controller';
import styles from './redeem_page.module.css';

/**
 * The text is also the React key, so no two tips may read the same.
 */
const tips = [
  { icon: Gift, hue: 'var(--play)', text: '兑换码由官方或活动渠道发放，每个兑换码仅能使用一次' },
  { icon: Clock, hue: 'var(--calm)', text: '兑换成功后，VIP时长将立即到账并生效' },
  { icon: Headset, hue: 'var(--good)', text: '如遇到兑换问题，请联系在线客服处理' },
];

/** Exchanges a code for days of membership. */
export function RedeemPage() {
  const entry = useEntry();
  // Created once per visit: a new controller on each drawing would start with an empty code and
  // lose what was typed. It keeps the entry of the first drawing.
  const [page] = useState(() => new RedeemController(entry));
  const { code } = useStore(page);
  // The field turns "ab-12 c" into "AB12C". Text with no letter or digit leaves the code empty,
  // which keeps the exchange button disabled. page.type is an arrow property and can be passed as
  // it is, while paste and redeem are methods that need this and are therefore called inside arrow
  // functions.
  return (
    <Scaffold title="兑换码" account>
      <div className={styles.cards}>
        <FadeInWidget className={styles.head}>
          <ScaleInWidget className={styles.gift}>
            <Icon of={Gift} size={34} />
          </ScaleInWidget>
          <h2>兑换VIP会员</h2>
          <p>输入兑换码，立即获得VIP特权</p>
        </FadeInWidget>
        <SlideInWidget y={0.2} delay={100}>
          <Card className={styles.part}>
            <Heading>输入兑换码</Heading>
            <Field
              value={code}
              take={taking(codeIn)}
              onChange={page.type}
              label="兑换码"
              placeholder="请输入兑换码"
              autoFocus
              autoCapitalize="characters"
              spellCheck={false}
              className={styles.field}
              before={<Icon of={Ticket} />}
              after={
                <Button look="tint" size="small" onClick={() => void page.paste()}>
                  <Icon of={ClipboardPaste} size={14} />
                  粘贴
                </Button>
              }
            />
            <Button wide disabled={code === ''} onClick={() => void page.redeem()}>
              立即兑换
            </Button>
          </Card>
        </SlideInWidget>
        <SlideInWidget y={0.2} delay={200}>
          <Card className={styles.part}>
            <Heading>兑换说明</Heading>
            <ul className={styles.tips}>
              {tips.map(({ icon, hue, text }) => (
                <li key={text}>
                  <span style={{ color: hue }}>
                    <Icon of={icon} size={18} />
                  </span>
                  {text}
                </li>
              ))}
            </ul>
          </Card>
        </SlideInWidget>
      </div>
    </Scaffold>
  );
}
