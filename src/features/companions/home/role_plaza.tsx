/*
 * Shows the public roles in a paged grid, below the access card and two rows of filter chips. One
 * RolePlazaController, made once per page, holds both the paged roles and the filters; a chip
 * passes its choice to the controller, and the page is redrawn from its state. The access rights
 * come from the shared store instead, which this page asks again on a pull, together with the
 * filter options.
 */
import { useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { useStore } from '@/core/state/use_store';
import type { AIRole } from '@/domain/models/companion';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { Strip } from '@/kit/sliding/strip';
import { Scaffold } from '@/kit/widgets/scaffold';
import { EmptyView } from '@/kit/widgets/status_view';
import { aiAccess } from '../access/ai_access';
import { AIAccessStatusCard } from '../access/ai_access_card';
import { RoleCard } from '../role_card';
import { roleGrid } from '../role_grid';
import styles from './role_plaza.module.css';
import { RolePlazaController } from './role_plaza_controller';

/**
 * Kept outside the component with row, so the list gets the same functions at every render.
 */
const open = (role: AIRole): void => void navigator.push('/ai/role_detail', role);
const row = (role: AIRole) => <RoleCard role={role} look="public" onOpen={open} />;

/** Who there is to talk with. */
export function AIRoleListPage() {
  const [plaza] = useState(() => new RolePlazaController());
  // A failure counts only while there are no roles. With 20 loaded and the next page failing, this
  // stays false and the access card remains.
  const hasFailed = useStore(plaza.roles, ({ items, failure }) => items.length === 0 && failure !== undefined);
  // Both flags are needed: if access alone is unknown, the card stays and offers its own retry; if
  // the roles alone failed, it still shows the rights.
  const isUnknown = useStore(aiAccess, ({ failed }) => failed);
  return (
    <Scaffold title={<span className={styles.title}>遇见你的心动</span>} scrolls={false}>
      <PagedListView
        list={plaza.roles}
        row={row}
        {...roleGrid}
        onPull={() => {
          void aiAccess.refresh();
          void plaza.loadOptions();
        }}
        header={
          <>
            {/* A service that is away is told of once, and asked again for both. */}
            {!(hasFailed && isUnknown) && (
              <AIAccessStatusCard offer="开通 AI 女友权益后即可开始专属聊天" wayOn="请选择下方 AI 女友开始聊天" />
            )}
            <Filters plaza={plaza} />
          </>
        }
        empty={<NobodyThere plaza={plaza} />}
      />
    </Scaffold>
  );
}

/**
 * Each row names just its own key when it calls choose, so picking a tag passes nothing about the
 * relationship. Undefined under a key means that this filter is taken off.
 */
function Filters({ plaza }: { plaza: RolePlazaController }) {
  const { tags, relationships, tag, relationship } = useStore(plaza);
  return (
    <div className={styles.filters}>
      <Chips label="性格" all="全部" names={tags} chosen={tag} onChoose={(name) => plaza.choose({ tag: name })} />
      <Chips
        label="关系"
        all="关系:默认"
        names={relationships}
        chosen={relationship}
        onChoose={(name) => plaza.choose({ relationship: name })}
      />
    </div>
  );
}

interface ChipsProps {
  label: string;
  /** The first one, which chooses nothing. */
  all: string;
  names: readonly string[];
  /**
   * Undefined while nothing is chosen, which matches the first chip and shows that one as pressed.
   */
  chosen: string | undefined;
  onChoose: (name: string | undefined) => void;
}

/**
 * Undefined goes in front of the names, so two names make three chips. Tapping the pressed chip
 * sends undefined and clears the filter, just as the first chip does. The names also serve as
 * keys, so they must differ from each other.
 */
const Chips = ({ label, all, names, chosen, onChoose }: ChipsProps) => (
  <Strip className={styles.chips}>
    {[undefined, ...names].map((name) => (
      <button
        key={name ?? ''}
        type="button"
        aria-label={`${label}：${name ?? '全部'}`}
        aria-pressed={name === chosen}
        onClick={() => onChoose(name === chosen ? undefined : name)}
      >
        {name ?? all}
      </button>
    ))}
  </Strip>
);

function NobodyThere({ plaza }: { plaza: RolePlazaController }) {
  const create = async () => {
    // The list is empty here, so it is started anew once the create page reports success; after
    // going back without a role the empty view simply stays.
    if (await navigator.push('/ai/role_create')) void plaza.roles.restart();
  };
  return (
    <EmptyView
      text="还没有角色"
      note="创建你的专属 AI 女友吧"
      action={{ text: '创建角色', run: () => void create() }}
    />
  );
}
