import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Icon } from '@/kit/widgets/icon';
import styles from './side_action.module.css';

interface SideActionProps {
  label: string;
  icon: LucideIcon;
  /** Without it the action has no state. */
  isOn?: boolean;
  look?: 'like' | 'favourite' | 'save';
  testId?: string;
  onPress: () => void;
  children: ReactNode;
}

/** One thing that a viewer can do with what is on, within reach of the thumb. */
export const SideAction = ({ label, icon, isOn, look, testId, onPress, children }: SideActionProps) => (
  <button
    type="button"
    aria-label={label}
    aria-pressed={isOn}
    data-testid={testId}
    className={`${styles.action} ${look ? styles[look] : ''}`}
    onClick={onPress}
  >
    <Icon of={icon} size={33} />
    <span>{children}</span>
  </button>
);
