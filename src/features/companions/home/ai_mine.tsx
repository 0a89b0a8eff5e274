/*
 * Shows two paged grids under one access card: tab 0 has the person's own roles, tab 1 the
 * collected ones. AIMinePage makes both lists once and hands them to Roles as a pair, where the
 * tab number picks the one to draw. The pair travels whole because remove has to take a role out
 * of both. Pulling to refresh asks for the access rights through the collapsing header, apart from
 * the lists' own loading.
 */
import { Heart, Plus } from 'lucide-react';
import { useCallback, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { AIAPI } from '@/core/services/api/api_ai';
import { CompanionRepository } from '@/data/repositories/companion_repository';
import type { AIRole } from '@/domain/models/companion';
import { TapScaleWidget } from '@/kit/animation/entrance';
import { CollapsingTabs } from '@/kit/collapsing/collapsing_tabs';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { TabPosition } from '@/kit/tabs/tab_position';
import { ToastService } from '@/kit/toast/toast_service';
import { Icon } from '@/kit/widgets/icon';
import { Scaffold } from '@/kit/widgets/scaffold';
import { EmptyView } from '@/kit/widgets/status_view';
import { aiAccess } from '../access/ai_access';
import { AIAccessStatusCard } from '../access/ai_access_card';
import { RoleCard } from '../role_card';
import { roleGrid } from '../role_grid';
import styles from './ai_mine.module.css';

const tabs = [{ label: '已创建' }, { label: '收藏' }];
const failure = '网络异常，请稍后重试';

/** The place among the own roles where a new one begins. */
const createCard = 'create';

/**
 * Builds the same kind of list for both tabs; they differ in the load function alone. Failures are
 * returned and not thrown, and an empty error text gives way to the general one.
 */
const rolesOf = (load: (lastId?: number) => ReturnType<typeof CompanionRepository.own>) =>
  new PagedList<AIRole>({
    async load(lastId) {
      const page = await load(lastId);
      if (!page.isSuccess) return { failure: page.error || failure };
      const { roles, hasMore } = page.data;
      // The record id of the last role is where the next page starts: if a page ends with record
      // 81 and there is more, the next load gets 81. Undefined ends the list, also when a page is
      // empty.
      return { items: roles, next: hasMore ? roles.at(-1)?.collect_record_id : undefined };
    },
    key: ({ id }) => id,
    shows: ['companions'],
  });

type Lists = readonly [own: PagedList<AIRole>, collected: PagedList<AIRole>];

/** The roles that the person has made and those that they have kept. */
export function AIMinePage() {
  const [at] = useState(() => new TabPosition());
  // Made in the initializer so that a new render keeps the loaded roles. The repository functions
  // are passed as bare references and are called without their owner as this.
  const [lists] = useState<Lists>(() => [rolesOf(CompanionRepository.own), rolesOf(CompanionRepository.collected)]);
  // A truthy answer from the create page brings the own roles to the front, also when the person
  // started from the collection. Coming back without one leaves the tab where it was.
  const create = async () => {
    if (await navigator.push('/ai/role_create')) at.go(0);
  };
  return (
    <div className={styles.page}>
      <Scaffold title="我的作品" scrolls={false} leave="none">
        <CollapsingTabs
          at={at}
          tabs={tabs}
          onRefresh={() => aiAccess.refresh()}
          header={
            <AIAccessStatusCard
              compact
              offer="开通 AI 女友权益后即可使用全部聊天能力"
              wayOn="请前往发现页选择 AI 女友开始聊天"
            />
          }
          panel={(tab) => <Roles lists={lists} tab={tab} onCreate={() => void create()} />}
        />
        <button type="button" className={styles.add} aria-label="创建角色" onClick={() => void create()}>
          <Icon of={Plus} size={26} />
        </button>
      </Scaffold>
    </div>
  );
}

async function remove(role: AIRole, lists: Lists): Promise<void> {
  const { code, error } = await AIAPI.roleDelete(role.id);
  // Code 1 is the success. The role is dropped from both lists on the spot, without loading again,
  // since an own role may be among the collected ones too.
  if (code === 1) {
    for (const list of lists) list.remove(({ id }) => id === role.id);
    return;
  }
  // The refresh that follows skips a list without items, so a tab that has not been loaded yet is
  // not made to load.
  ToastService.error(error || '删除失败，请稍后重试');
  // It may be gone all the same.
  for (const list of lists) if (list.state.items.length > 0) void list.refresh();
}

function Roles({ lists, tab, onCreate }: { lists: Lists; tab: number; onCreate: () => void }) {
  const list = lists[tab]!;
  const isOwn = tab === 0;
  const row = useCallback(
    (role: AIRole | typeof createCard) => {
      // The marker is a plain string without the fields of a role, so it has to be sorted out
      // before any of them is read.
      if (role === createCard) return <CreateCard onCreate={onCreate} />;
      // Holding a card merely asks; the removal runs from the dialog's confirm callback.
      const askToRemove = () =>
        void KxDialog.showCustomDialog(() => void remove(role, lists), {
          title: '删除角色',
          text: `确定删除「${role.nickname}」吗？`,
          yes: '删除',
        });
      return (
        <RoleCard
          role={role}
          look="own"
          onOpen={() => void navigator.push('/ai/role_detail', role)}
          onHold={askToRemove}
        />
      );
    },
    [lists, onCreate],
  );
  // On the own tab arrange puts the marker behind the roles, so three roles make four cells, and
  // the marker serves as its own key beside the role ids. With no own roles the empty view draws
  // the same card alone, so there is a way to begin in both cases.
  return (
    <PagedListView<AIRole, AIRole | typeof createCard>
      list={list}
      row={row}
      {...roleGrid}
      arrange={(roles) => (isOwn ? [...roles, createCard] : roles)}
      keyOf={(role) => (role === createCard ? role : role.id)}
      rowsClassName={`${roleGrid.rowsClassName} ${styles.rows}`}
      footerOptions={{ noMoreText: '' }}
      empty={
        isOwn ? (
          <div className={`${roleGrid.rowsClassName} ${styles.rows} ${styles.alone}`}>
            <CreateCard onCreate={onCreate} />
          </div>
        ) : (
          <EmptyView
            text="暂无收藏"
            note={
              <>
                <Icon of={Heart} size={14} />
                去发现页收藏喜欢的角色吧
              </>
            }
          />
        )
      }
    />
  );
}

const CreateCard = ({ onCreate }: { onCreate: () => void }) => (
  <TapScaleWidget className={styles.create} onPress={onCreate}>
    <span>
      <Icon of={Plus} size={24} />
    </span>
    <b>创建新女友</b>
    <small>开启一段全新恋爱</small>
  </TapScaleWidget>
);
