/*
 * Shows one companion and offers to collect, edit or chat with it. The page owns a
 * RoleDetailController, draws at once from the role in its route arguments and has the controller
 * load the rest after mounting. Each part reads just the state it needs: the page and Info follow
 * the role, while Collect and Name follow the heart as well. Scrolling goes past React altogether
 * and is written straight to the header's style.
 */
import {
  BriefcaseBusiness,
  Heart,
  type LucideIcon,
  MessageCircle,
  PenLine,
  Smile,
  Sparkles,
  UserRound,
  UsersRound,
} from 'lucide-react';
import { type ReactNode, useEffect, useRef } from 'react';
import { useErrand } from '@/core/router/errand';
import { type RouteProps, useEntry } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import type { AIRole } from '@/domain/models/companion';
import { BackButton } from '@/kit/widgets/back_button';
import { Button, IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { Spinner } from '@/kit/widgets/spinner';
import { CompanionGround } from '../companion_ground';
import { genderAndAge, monologue, occupation, personality, pronoun, relationship, tagsOf } from '../role_texts';
import { RoleDetailController } from './role_detail_controller';
import styles from './role_detail_page.module.css';
import { RolePictures } from './role_pictures';

/** One companion: pictures first, then short facts in pairs, then text. */
export function AIRoleDetailPage({ args: role }: RouteProps<'/ai/role_detail'>) {
  const entry = useEntry();
  // The callback runs after an own role was edited: the page closes with true instead of showing
  // the old role, and whoever opened it learns of the change.
  const page = useOwned(() => new RoleDetailController(role, () => entry.close(true)));
  // Picks the role alone, so that pressing the heart does not draw the whole page again.
  const shown = useStore(page, (state) => state.role);
  const errand = useErrand();
  const scroller = useRef<HTMLDivElement>(null);
  const bar = useRef<HTMLElement>(null);
  useEffect(() => {
    void page.load();
  }, [page]);
  /** The bar takes ground and title when the pictures have gone. */
  const follow = () => {
    const { scrollTop, clientWidth } = scroller.current!;
    // Progress from 0 to 1, measured in widths of the scroller: it starts at 0.56 and is complete
    // a quarter of a width later, at 0.81. With a width of 393, scrolling 220 gives about 0, 260
    // gives (0.662 - 0.56) * 4 = 0.41, and 319 or more gives 1. Before there is a layout
    // clientWidth is 0, and 393 stands in to avoid dividing by it.
    const gone = Math.min(1, Math.max(0, (scrollTop / (clientWidth || 393) - 0.56) * 4));
    // Set on the element and not kept in state, because a render for each scroll event would be
    // wasted work.
    bar.current!.style.setProperty('--gone', String(gone));
  };
  return (
    <CompanionGround>
      <header ref={bar} className={styles.bar}>
        <BackButton />
        <h1>{pronoun(shown)}的个人空间</h1>
        <Collect page={page} />
      </header>
      <div ref={scroller} className={styles.scroll} onScroll={follow}>
        <div className={styles.hero}>
          <RolePictures role={shown} />
          <Name page={page} />
        </div>
        <Later>
          <Info role={shown} />
        </Later>
      </div>
      <div className={styles.start}>
        <p>回复由 AI 生成</p>
        <Button wide busy={errand.value} onClick={() => void page.startChat(errand)}>
          <Icon of={MessageCircle} size={18} />
          开始和{pronoun(shown)}聊天
        </Button>
      </div>
    </CompanionGround>
  );
}

function Collect({ page }: { page: RoleDetailController }) {
  // While collecting is true the spinner replaces the heart, and the controller ignores further
  // presses until the service has answered.
  const { isCollected, collecting } = useStore(page, ({ isCollected, collecting }) => ({ isCollected, collecting }));
  return (
    <IconButton
      label={isCollected ? '取消收藏' : '收藏'}
      aria-pressed={isCollected}
      aria-busy={collecting}
      onClick={() => void page.toggleCollect()}
    >
      {collecting ? <Spinner size={20} /> : <Icon of={Heart} filled={isCollected} />}
    </IconButton>
  );
}

function Name({ page }: { page: RoleDetailController }) {
  // The count comes from the state and not from role.collect_count, since toggling the heart
  // changes the former and leaves the role as it was.
  const { role, collectCount } = useStore(page);
  return (
    <div className={styles.name}>
      <div>
        <h2>
          <span>{role.nickname}</span>
          <em>在线</em>
        </h2>
        <p>{collectCount < 1 ? '刚刚活跃于 你的梦境' : `${collectCount} 人收藏 · 刚刚活跃`}</p>
      </div>
      <button type="button" aria-label="编辑" onClick={() => void page.edit()}>
        <Icon of={PenLine} size={18} />
      </button>
    </div>
  );
}

/**
 * The four facts in pairs are drawn even when empty, so the grid keeps its shape; appearance and
 * the free texts are left out when there is nothing to show.
 */
function Info({ role }: { role: AIRole }) {
  const tags = tagsOf(role);
  return (
    <div className={styles.info}>
      <div className={styles.facts}>
        <Fact icon={UserRound} label="性别/年龄" value={genderAndAge(role)} />
        <Fact icon={BriefcaseBusiness} label="职业" value={occupation(role)} />
      </div>
      <div className={styles.facts}>
        <Fact icon={UsersRound} label="关系" value={relationship(role)} />
        <Fact icon={Sparkles} label="性格" value={personality(role)} />
      </div>
      {role.appearance && (
        <div className={styles.facts}>
          <Fact icon={Smile} label="外貌特征" value={role.appearance} />
        </div>
      )}
      {role.preference && <Section title="特殊偏好">{role.preference}</Section>}
      {role.story_background && <Section title="故事背景">{role.story_background}</Section>}
      {role.introduction && <Section title="个人简介">{role.introduction}</Section>}
      <Section title="内心独白">{monologue(role)}</Section>
      {tags.length > 0 && (
        <section className={styles.section}>
          <h3>{pronoun(role)}的标签</h3>
          <ul>
            {tags.map((tag, place) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two tags may be alike.
              <li key={place}>{tag}</li>
            ))}
          </ul>
        </section>
      )}
    </div>
  );
}

/**
 * An empty value reads "未设置", so callers can pass on what the role texts give without checking it.
 */
const Fact = ({ icon, label, value }: { icon: LucideIcon; label: string; value: string }) => (
  <div>
    <p>
      <Icon of={icon} size={14} />
      {label}
    </p>
    <b>{value || '未设置'}</b>
  </div>
);

const Section = ({ title, children }: { title: string; children: ReactNode }) => (
  <section className={styles.section}>
    <h3>{title}</h3>
    <p>{children}</p>
  </section>
);
