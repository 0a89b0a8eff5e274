/*
 * Shows the client's version and a switch for each permission. The permissions are not copied into
 * local state: a switch writes to the phone, and the new value comes back through the phone's
 * store. The version is asked of the host once, when the page opens.
 */
import { ChevronLeft } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useValue } from '@/core/state/use_store';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Switch } from '@/kit/widgets/rows';
import type { PermissionName } from '@/platform/contract/phone';
import { host } from '@/platform/host';
import type { SurfaceProps } from '../system_question';
import { permissionWords } from './permissions';
import styles from './settings.module.css';

/** What the phone's settings say of the client, and its permissions. */
export function SettingsQuestion({ phone, question }: SurfaceProps<'settings'>) {
  const permissions = useValue(phone.permissions);
  // Empty until the host answers, and still empty if it fails; the version line then shows no
  // text.
  const [version, setVersion] = useState('');
  useEffect(() => {
    host.system.information().then(
      (device) => setVersion(device.version),
      () => {},
    );
  }, []);
  // The rows follow the keys of `permissionWords`, so an entry added there gets its switch here.
  // Only `granted` shows as on. Switching off stores `permanently_denied`, not the plain `denied`
  // that the permission card answers with.
  return (
    <section className={styles.page} aria-label="应用信息">
      <header>
        <IconButton label="返回" onClick={question.dismiss}>
          <Icon of={ChevronLeft} size={24} />
        </IconButton>
        <h1>应用信息</h1>
      </header>
      <div className={styles.application}>
        <img src="/images/icon.svg" alt="" />
        <h2>云帆</h2>
        <p>{version && `版本 ${version}`}</p>
      </div>
      <h3>应用权限</h3>
      <ul>
        {(Object.keys(permissionWords) as PermissionName[]).map((name) => (
          <li key={name}>
            <Icon of={permissionWords[name].icon} size={20} />
            <span>{permissionWords[name].name}</span>
            <Switch
              label={permissionWords[name].name}
              on={permissions[name] === 'granted'}
              onChange={(on) => phone.setPermission(name, on ? 'granted' : 'permanently_denied')}
            />
          </li>
        ))}
      </ul>
    </section>
  );
}
