import { ChevronRight, CircleAlert, CircleCheck, Info, TriangleAlert } from 'lucide-react';
import { useValue } from '@/core/state/use_store';
import { Icon } from '../widgets/icon';
import { ToastService } from './toast_service';
import styles from './toasts.module.css';

const icons = { success: CircleCheck, error: CircleAlert, warning: TriangleAlert, info: Info };

export function Toasts() {
  const toasts = useValue(ToastService.shown);
  return (
    <div className={styles.toasts} role="status">
      {toasts.map((toast) => (
        <p key={toast.id} className={`${styles.toast} ${styles[toast.type]}`}>
          <Icon of={icons[toast.type]} size={18} />
          {toast.message}
          {toast.action && (
            <button type="button" onClick={() => ToastService.follow(toast)}>
              {toast.action.text}
              <Icon of={ChevronRight} size={16} />
            </button>
          )}
        </p>
      ))}
    </div>
  );
}
