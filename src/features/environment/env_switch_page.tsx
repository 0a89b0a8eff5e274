/*
 * Lets a developer choose which server the app talks to. The cards and the address field write
 * into an `EnvSwitchPageState`, and the button has that state check and store the choice. The
 * current environment is shown on its own line, apart from the selection, because picking a card
 * changes nothing until it is saved. Without the developers' tools the page shows only an empty
 * view.
 */
import { Cable, FlaskConical, Globe, Info, type LucideIcon, TriangleAlert } from 'lucide-react';
import { type CSSProperties, useState } from 'react';
import { Environment, ServerConfig } from '@/core/globals/server_config';
import { useEntry } from '@/core/router/page';
import { EnvConfigService } from '@/core/services/env_config_service';
import { useStore } from '@/core/state/use_store';
import { Field } from '@/kit/forms/field';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Card, Heading } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { EmptyView } from '@/kit/widgets/status_view';
import styles from './env_switch_page.module.css';
import { EnvSwitchPageState } from './env_switch_state';

/**
 * Used in both the placeholder and the hint: once with a scheme and once without, as saving
 * accepts either form.
 */
const example = '192.168.1.100:8080';

interface Option {
  /**
   * One of the `Environment` values. It marks the selected card and is what a click puts into the
   * state.
   */
  code: number;
  name: string;
  icon: LucideIcon;
  /**
   * A CSS value, given to the card as the custom property `--colour` and to the name in the
   * explanations as its text colour.
   */
  colour: string;
  /** What choosing it does. */
  description: string;
  /** What it is for. */
  purpose: string;
}

/**
 * A function rather than a constant, so that the list of test servers is read when the page
 * renders and not when the module loads. The list is used twice: the cards show `description`, and
 * the explanations at the foot show `purpose`.
 */
const options = (): Option[] => [
  {
    code: Environment.production,
    name: '正式环境',
    icon: Globe,
    colour: 'var(--toast-done)',
    description: '通过DNS解析连接服务器',
    purpose: '连接生产服务器，用于正常使用',
  },
  {
    code: Environment.test,
    name: '测试环境',
    icon: FlaskConical,
    colour: 'var(--toast-warning)',
    description: `连接测试服务器 (${ServerConfig.testServerList.join(', ')})`,
    purpose: '连接测试服务器，用于功能测试',
  },
  {
    code: Environment.direct,
    name: 'IP直连',
    icon: Cable,
    colour: 'var(--toast-info)',
    description: '直接连接指定IP地址（开发测试用）',
    purpose: '直接连接指定IP，用于本地开发调试',
  },
];

export function EnvSwitchPage() {
  const entry = useEntry();
  // Made once per visit, starting from the environment and address in force. A typed address lives
  // here and not in the field, so it is still there after switching to another card and back,
  // though the field is taken away meanwhile.
  const [page] = useState(() => new EnvSwitchPageState());
  // Stands before the early return below, because React needs the same hooks to run in every
  // render.
  const { selected, address, saving } = useStore(page);
  if (!EnvSwitchPageState.isEnabled)
    return (
      <Scaffold title="环境切换">
        <EmptyView text="此版本没有开发者工具" />
      </Scaffold>
    );

  const save = async () => {
    // The page closes with `true` only when the choice was stored. After a refusal or a failure it
    // stays open with the selection and the address kept, so that the user can correct them or try
    // again.
    if (await page.save()) entry.close(true);
  };
  return (
    <Scaffold title="环境切换" account>
      <div className={styles.content}>
        <p className={styles.current}>
          <Icon of={Info} size={18} />
          当前环境: {EnvConfigService.currentEnvName}
        </p>

        <Heading>选择环境</Heading>
        <div role="radiogroup" aria-label="选择环境" className={styles.options}>
          {options().map(({ code, name, icon, colour, description }) => (
            // biome-ignore lint/a11y/useSemanticElements: the whole card is the choice
            <button
              key={code}
              type="button"
              role="radio"
              aria-checked={selected === code}
              className={styles.option}
              style={{ '--colour': colour } as CSSProperties}
              onClick={() => page.set({ selected: code })}
            >
              <Icon of={icon} size={22} />
              <span>
                <b>{name}</b>
                <small>{description}</small>
              </span>
              <i aria-hidden />
            </button>
          ))}
        </div>

        {selected === Environment.direct && (
          <div className={styles.address}>
            <h3>IP地址</h3>
            <Field
              label="IP地址"
              placeholder={`例如: http://${example}`}
              inputMode="url"
              value={address}
              onChange={(text) => page.set({ address: text })}
            />
            <p>提示: 可以输入 {example} 或完整URL</p>
          </div>
        )}

        <Button wide busy={saving} onClick={save}>
          保存并重启应用
        </Button>

        <p className={styles.warning}>
          <Icon of={TriangleAlert} size={18} />
          注意: 切换环境后需要重启应用才能生效。测试环境和IP直连模式仅用于开发测试，请确保配置正确。
        </p>

        <Card className={styles.purposes}>
          <h3>环境说明</h3>
          {options().map(({ code, name, colour, purpose }) => (
            <p key={code}>
              <b style={{ color: colour }}>{name}</b>: {purpose}
            </p>
          ))}
        </Card>
      </div>
    </Scaffold>
  );
}
