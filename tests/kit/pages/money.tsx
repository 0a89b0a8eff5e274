/*
 * Draws a withdrawal page on which the typed amount, the grid of amounts and the button for the
 * whole balance share one state, the string `sum` in yuan. The grid counts in fen, so `fenOf`
 * turns the string into the amount to mark and `yuan` turns a tapped amount back into text.
 */
import { useState } from 'react';
import { AmountCard } from '@/features/wallet/amounts/amount_card';
import { AmountsGrid } from '@/features/wallet/amounts/amounts_grid';
import { Button } from '@/kit/widgets/button';
import { Scaffold } from '@/kit/widgets/scaffold';
import { FiguresCard, TipsCard } from '@/shared/cards/info_cards';
import { fenOf, yuan } from '@/shared/money/money';
import styles from './kit.module.css';

export function Money() {
  // The balance of 320.50 is written three times in two units: in the label, in the `all` action
  // and as 32050 in `isOff`. Change them together. As they stand, 30000 can be chosen and 50000 is
  // off.
  const [sum, setSum] = useState('');
  return (
    <Scaffold title="金额" account footer={<Button wide>提交申请</Button>}>
      <div className={styles.cards}>
        <AmountCard
          title="提现金额"
          value={sum}
          onChange={setSum}
          available="可提现: ¥320.50"
          all={{ text: '全部提现', run: () => setSum('320.50') }}
        >
          <AmountsGrid
            amounts={[5000, 10000, 20000, 30000, 50000, 100000]}
            chosen={fenOf(sum)}
            onChoose={(amount) => setSum(yuan(amount))}
            isOff={(amount) => amount > 32050}
          />
        </AmountCard>
        <FiguresCard
          figures={[
            { label: '发布', value: 12 },
            { label: '获赞', value: '1.2万' },
            { label: '粉丝', value: 860 },
            { label: '关注', value: 32 },
          ]}
        />
        <TipsCard title="提现须知" tips={['每笔提现不少于 100 元。', '工作日 24 小时内到账，节假日顺延。']} />
      </div>
    </Scaffold>
  );
}
