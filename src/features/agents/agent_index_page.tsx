/*
 * Explains the agent programme on a mostly fixed page, with links to sharing and to the agent's
 * own income. The table joins two sources by level number: name and rate come from the catalogue,
 * the requirements from `conditions`. A catalogue level without an entry there still gets its row,
 * with an empty last cell. The list is copied before `reverse`, which works in place and would
 * otherwise flip the shared catalogue at each render. The six levels, the 6% per step and the 30%
 * limit (five steps of 6%) are plain text and must be changed by hand when the rates change.
 */
import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { go } from '@/core/router/go';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { Card, Heading } from '@/kit/widgets/rows';
import { Sailboat } from '@/kit/widgets/sailboat';
import { BarAction, Scaffold } from '@/kit/widgets/scaffold';
import styles from './agent_index_page.module.css';

/** What each level asks for: paying members and agents that somebody referred, or a plan. */
const conditions: Readonly<Record<number, readonly string[]>> = {
  5: ['直推 400 名付费会员', '其中 2 名铂金以上代理', '或购买十年卡'],
  4: ['直推 100 名付费会员', '其中 2 名黄金以上代理', '或购买年卡'],
  3: ['直推 50 名付费会员', '其中 2 名白银以上代理'],
  2: ['直推 20 名付费会员', '其中 2 名青铜以上代理'],
  1: ['直推 5 名付费会员'],
  0: ['无'],
};

/**
 * A titled card for one section. Its children go in unwrapped, so each section brings its own
 * paragraphs, lists or table, and the spacing between them is left to the style sheet.
 */
const Part = ({ title, children }: { title: string; children: ReactNode }) => (
  <Card className={styles.part}>
    <Heading>{title}</Heading>
    {children}
  </Card>
);

/** How the agent programme works: levels, rates and conditions as the service applies them. */
export const AgentIndexPage = () => (
  <Scaffold account title="代理赚钱" actions={<BarAction onPress={go('/my/agent/data')}>我的收益</BarAction>}>
    <div className={styles.content}>
      <section className={styles.banner}>
        <Sailboat className={styles.sail} />
        <h2>邀请好友，一起扬帆</h2>
        <p>好友开通会员，您得返利</p>
      </section>
      <Part title="如何推广">
        <p>
          在 <b>我的 &gt; 分享赚钱</b> 中<b>复制推广链接</b>或<b>保存二维码</b>，分享给好友。
        </p>
        <p>收益来源：</p>
        <ol>
          <li>
            <b>直推收益</b>：您邀请的好友开通会员，按您的等级返利
          </li>
          <li>
            <b>级差收益</b>：您的下级邀请的好友开通会员，按等级之差返利
          </li>
        </ol>
        <button type="button" className={styles.share} onClick={go('/my/publicity')}>
          去分享
          <Icon of={ChevronRight} size={14} />
        </button>
      </Part>
      <Later>
        <Part title="代理等级">
          <p>代理根据业务分为6个等级。等级越高，返利比例越高。</p>
          <table className={styles.levels}>
            <thead>
              <tr>
                <th>代理等级</th>
                <th>返利比</th>
                <th>要求</th>
              </tr>
            </thead>
            <tbody>
              {[...CatalogCache.recommendLevelList].reverse().map(({ level, name, rebate }) => (
                <tr key={level}>
                  <td>{name}</td>
                  <td>{rebate}</td>
                  <td>
                    {conditions[level]?.map((line) => (
                      <span key={line}>{line}</span>
                    ))}
                  </td>
                </tr>
              ))}
            </tbody>
          </table>
          <p className={styles.note}>购买年卡或十年卡后立即升级；等级只升不降。</p>
        </Part>
        <Part title="级差收益">
          <p>
            如果您的下级也参与代理推广，且<b>您的等级高于他们</b>
            ，您就能从他们的业绩中获得级差收益。每差一级为6%，最高30%。
          </p>
          <img src="/images/agent/agent.webp" alt="下级代理邀请的好友开通会员，上级代理获得级差收益" />
        </Part>
      </Later>
    </div>
  </Scaffold>
);
