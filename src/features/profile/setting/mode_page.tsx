/*
 * Lets the user pick one of three content modes and stores the choice on the device. The page
 * starts from the stored mode; a tap marks the new one, saves it and turns the hint below into one
 * that names the mode and asks for a restart.
 */
import { useState } from 'react';
import { SessionStore } from '@/core/globals/session_store';
import { StorageService } from '@/core/services/storage_service';
import { ToastService } from '@/kit/toast/toast_service';
import { Card } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import styles from './mode_page.module.css';

const modes = [
  { mode: 1, name: '标准模式', note: '自动配置，建议使用' },
  { mode: 2, name: '安全模式', note: '仅显示正常内容' },
  { mode: 3, name: '强制模式', note: '任何时候都显示全部内容' },
];

/** Which content the device asks for. The service hears of it at the next start. */
export function ModePage() {
  // Read once, when the page is first drawn. From then on the page follows its own taps.
  const [chosen, setChosen] = useState(SessionStore.localData.mode);
  // Tells a choice made on this visit from the mode that was already stored. Tapping the current
  // mode again counts as a choice too.
  const [changed, setChanged] = useState(false);
  const choose = (mode: number) => {
    setChosen(mode);
    setChanged(true);
    // The mark has moved by now, without waiting for the storage; a save that fails is reported by
    // a toast.
    StorageService.changeLocalData({ mode }).catch(() => ToastService.error('保存失败，请稍后重试'));
  };
  // A stored mode outside the list gives undefined here. The name is shown only after a tap, when
  // the mode surely comes from the list.
  const name = modes.find(({ mode }) => mode === chosen)?.name;
  return (
    <Scaffold account title="内容模式切换">
      <div className={styles.content}>
        <Card role="radiogroup" aria-label="内容模式">
          {modes.map(({ mode, name, note }) => (
            // biome-ignore lint/a11y/useSemanticElements: a radio of the engine's cannot look like this.
            <button
              key={mode}
              type="button"
              role="radio"
              aria-checked={mode === chosen}
              className={styles.mode}
              onClick={() => choose(mode)}
            >
              <span>
                {name}
                <small>{note}</small>
              </span>
              <i />
            </button>
          ))}
        </Card>
        <p className={styles.hint}>
          {changed ? `彻底关闭APP再次打开即可进入：${name}` : '切换模式后彻底关闭APP再次打开即可生效'}
        </p>
      </div>
    </Scaffold>
  );
}
